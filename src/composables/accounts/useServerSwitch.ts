/*
 * Offers the other cloud to a chief engineer who is online, and on the user's confirmation and the
 * server's acceptance ends the sign-in with the new address type.
 */
import { computed } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { ask, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isChiefEngineer } from '@/utils/roles'
import { session } from '@/utils/session'

const nameOf = (isTest: boolean) => (isTest ? '测试服' : '正式服')

interface Wording extends Pick<AskOptions, 'refused' | 'toast'> {
  /** The question's text before the server's name. */
  question: string
}

/** The choice between the production and the test cloud. A switch ends the sign-in. */
export function useServerSwitch({ question, ...refusal }: Wording) {
  const isOnTest = computed(() => session.urlType === 'testUrl')

  async function switchServer() {
    // Fixed before the question, so that the text, the request and the final switch agree: from
    // test, this gives false, `types` 0 and 'default'.
    const toTest = !isOnTest.value
    if (!(await askConfirm(`${question}${nameOf(toTest)}?`))) return
    const isSameSignIn = session.watchSignIn()
    const accepted = await ask(
      cloudApi.userTestOs,
      { types: toTest ? 1 : 0 },
      { unanswered: false, ...refusal },
    )
    // A reply that arrives after the sign-in has changed must not end the newer one.
    if (accepted && isSameSignIn()) await session.end('serverSwitch', toTest ? 'testUrl' : 'default')
  }

  return {
    canSwitchServer: computed(() => isChiefEngineer(session.user) && session.user.online),
    serverName: computed(() => nameOf(isOnTest.value)),
    switchServer,
  }
}
