import { toast } from '@/platform/feedback'
import { httpRequest } from '@/platform/http'
import { onUse } from '@/platform/system'
import type { ApiReply } from '@/types/records'
import { restAddress, storedToken, watchDeparture } from './serverChoice'
import { asNumber, asRecord, asText } from './values'

/** The `code` of a reply to a token that no longer holds. The user is told here. */
export const SIGN_IN_ENDED = -1

/** The app goes on asking by itself, and an untouched screen would quote each answer. */
let quoted = ''
onUse(() => (quoted = ''))

/** Posts to the chosen server. Completes for a reply of any `code` and fails only when none arrives. */
export async function sendRequest<Content>(request: {
  url: string
  data?: object
  /** In place of the chosen server's. */
  address?: string
}): Promise<ApiReply<Content>> {
  const isLeft = watchDeparture()
  const body = asRecord(
    await httpRequest({
      url: (request.address ?? restAddress()) + request.url,
      method: 'POST',
      headers: { token: storedToken() },
      data: request.data ?? {},
    }),
  )
  const code = asNumber(body.code)
  if (code === undefined) throw new Error(`${request.url} was answered with something that is no reply`)

  const reply = { code, msg: asText(body.msg), content: body.content as Content | undefined }
  if (code === SIGN_IN_ENDED && reply.msg !== quoted && !isLeft()) {
    quoted = reply.msg
    toast(quoted)
  }
  return reply
}
