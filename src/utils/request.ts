import { toast } from '@/platform/feedback'
import { httpRequest } from '@/platform/http'
import type { ApiReply } from '@/types/records'
import { restAddress, storedToken } from './serverChoice'
import { asNumber, asRecord, asText } from './values'

/** Posts to the chosen server. Completes for a reply of any `code` and fails only when none arrives. */
export async function sendRequest<Content>(request: {
  url: string
  data?: object
  /** In place of the chosen server's. */
  address?: string
}): Promise<ApiReply<Content>> {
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
  if (code === -1) toast(reply.msg)
  return reply
}
