import { showLoading, toast } from '@/platform/feedback'
import type { ApiReply } from '@/types/records'
import { appEvents } from './appEvents'
import { readDevice, readDevices } from './deviceRecord'
import { asId } from './ids'
import { log } from './log'
import { SIGN_IN_ENDED } from './request'
import { watchDeparture } from './serverChoice'
import { asRecord, asRecords, asText } from './values'

export const NO_REPLY = '请求超时！'
const REFUSED_WITHOUT_REASON = '请求失败'

export type Operation<Fields, Content> = (fields: Fields) => Promise<ApiReply<Content>>

export interface AskOptions {
  /** Logs the reply under this tag. */
  tag?: string
  /** Logs a request without reply under this tag, in place of one made from `tag`. */
  failureTag?: string
  /**
   * Holds a loading mask with this text until the reply is there. While an editor saves, it keeps out changes that
   * the save would leave behind.
   */
  loading?: string
  /** What to say in place of the server's `msg`; false says nothing. */
  refused?: string | false
  /** What to say in place of "请求超时！"; false says nothing, a function is given the failure. */
  unanswered?: string | false | ((failure: unknown) => string)
  /** How to say it. */
  toast?: Parameters<typeof toast>[1]
  /** What differs from `toast` when there was no reply. */
  unansweredToast?: Parameters<typeof toast>[1]
  /** Drops the reply when it says yes by then. */
  isUnwanted?: () => boolean
}

/** For requests that the user didn't ask for and needn't be told about. */
export const QUIETLY = { refused: false, unanswered: false } as const

/** For a screen on which a failure leaves everything else within reach. */
export const WITHOUT_MASK = { toast: { mask: false } } as const

/**
 * Sends one request and tells the user when it is refused or unanswered, unless its server was left meanwhile.
 * Returns the reply's content, an empty record when it has none, and nothing after a failure.
 */
export async function ask<Fields, Content>(
  operation: Operation<Fields, Content>,
  fields: NoInfer<Fields>,
  options: AskOptions = {},
) {
  const isLeft = watchDeparture()
  const hideMask = options.loading === undefined ? undefined : showLoading(options.loading)
  let failure: unknown
  const reply = await operation(fields).catch((error: unknown) => {
    failure = error
    if (options.tag) log(options.failureTag ?? options.tag.replace(/]$/, 'Error]'), error)
    return undefined
  })
  hideMask?.()
  if (options.isUnwanted?.()) return undefined

  if (reply && options.tag) log(options.tag, reply)
  if (reply?.code === 200) return asRecord(reply.content) as Content & object

  // That the sign-in has ended was told by the request layer.
  const reason = reply?.msg ? reply.code !== SIGN_IN_ENDED && reply.msg : REFUSED_WITHOUT_REASON
  const complaint = reply ? (options.refused ?? reason) : (options.unanswered ?? NO_REPLY)
  const text = typeof complaint === 'function' ? complaint(failure) : complaint
  // The last requests to a server that doesn't answer fail a minute later, over a home that works.
  if (text && !isLeft()) {
    toast(text, { mask: true, ...options.toast, ...(!reply && options.unansweredToast) })
    if (reply) appEvents.emit('refusal')
  }
  return undefined
}

/** Like `ask`, for a reply that lists records; entries that are no records are dropped. */
export async function askList<Fields, Item extends object>(
  operation: Operation<Fields, { list?: Item[] }>,
  fields: NoInfer<Fields>,
  options?: AskOptions,
) {
  const content = await ask(operation, fields, options)
  return content && (asRecords(content.list) as Item[])
}

/**
 * Like `askList`, for records with a `<kind>_id` and a `<kind>_name`. Each has its name as text;
 * one without its id is dropped, since nothing could be done with it.
 */
export async function askNamed<Fields, Item extends object>(
  kind: 'room' | 'floor' | 'groups_func' | 'project',
  operation: Operation<Fields, { list?: Item[] }>,
  fields: NoInfer<Fields>,
  options?: AskOptions,
) {
  const [id, name] = [`${kind}_id`, `${kind}_name`]
  const list = await askList(operation, fields, options)
  return list
    ?.filter((item) => asId(asRecord(item)[id]) !== undefined)
    .map((item): Item => ({ ...item, [name]: asText(asRecord(item)[name]) }))
}

/** Like `ask`, for a list of devices: each comes well-formed and reactive. */
export async function askDevices<Fields>(
  operation: Operation<Fields, { list?: unknown[] }>,
  fields: NoInfer<Fields>,
  options?: AskOptions,
) {
  const content = await ask(operation, fields, options)
  return content && readDevices(content.list)
}

/** Like `askDevices`, for one device. */
export async function askDevice<Fields, Content>(
  operation: Operation<Fields, Content>,
  fields: NoInfer<Fields>,
  options?: AskOptions,
) {
  const content = await ask(operation, fields, options)
  return content && readDevice(content)
}
