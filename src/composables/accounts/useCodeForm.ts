import { computed, reactive } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import { failureText } from '@/platform/http'
import { formRules, type AccountFields, type FormRule } from '@/utils/accounts/formRules'
import { ask, type AskOptions, type Operation } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { checkForm } from './checkForm'
import { useCountdown, type Countdown } from './useCountdown'

interface Purpose {
  codeRule: FormRule
  rule: FormRule
  requestCode: Operation<{ phone: string }, unknown>
  send: Operation<AccountFields, unknown>
}

const reset: Purpose = {
  codeRule: formRules.resetCode,
  rule: formRules.reset,
  requestCode: cloudApi.getResetCode,
  send: cloudApi.resetPassword,
}

const PURPOSES = {
  registration: {
    codeRule: formRules.registrationCode,
    rule: formRules.registration,
    requestCode: cloudApi.getVerCode,
    send: (fields) => cloudApi.register({ ...fields, user_name: fields.phone }),
  },
  reset,
  lenientReset: { ...reset, rule: formRules.lenientReset },
} satisfies Record<string, Purpose>

interface CodeFormOptions {
  /** Gets the fields as the cloud accepted them. The form is busy until it has finished. */
  onAccepted(fields: AccountFields): unknown
  /** Without a reply, says what went wrong in place of "请求超时！". */
  namesFailure?: boolean
  countdown?: Countdown
}

/** A form that verifies a phone number with a verification code: to register, or to set a password. */
export function useCodeForm(purpose: keyof typeof PURPOSES, options: CodeFormOptions) {
  const { codeRule, rule, requestCode, send }: Purpose = PURPOSES[purpose]
  const { countdown = useCountdown() } = options
  const askOptions: AskOptions = options.namesFailure ? { unanswered: failureText } : {}
  const fields = reactive<AccountFields>({ phone: '', password: '', code: '' })
  const secondsLeft = computed(() => countdown.secondsLeft(fields))

  const codeRequest = useSingleFlight(async () => {
    if (!checkForm(codeRule, fields) || secondsLeft.value > 0) return
    if (!(await ask(requestCode, { phone: fields.phone }, askOptions))) return
    toast('验证码发送成功!', { mask: true, duration: 1500 })
    countdown.start(fields)
  })

  const submission = useSingleFlight(async () => {
    const sent = { ...fields }
    if (!checkForm(rule, sent) || !(await ask(send, sent, askOptions))) return
    session.takeNewPassword(sent.phone, sent.password)
    await options.onAccepted(sent)
  })

  return reactive({
    fields,
    secondsLeft,
    isBusy: submission.isBusy,
    mayRequestCode: computed(() => !codeRequest.isBusy.value && secondsLeft.value === 0),
    requestCode: codeRequest.run,
    submit: submission.run,
    clear: () => void Object.assign(fields, { phone: '', password: '', code: '' }),
  })
}

export type CodeForm = ReturnType<typeof useCodeForm>

const SUCCESS_TIME = 500

/** Shows a success and waits until it was seen. What follows happens even if the screen is left meanwhile. */
export function announce(text: string) {
  sayDone(text, SUCCESS_TIME)
  return new Promise((resolve) => setTimeout(resolve, SUCCESS_TIME))
}
