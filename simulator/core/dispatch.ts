/*
 * Turns a request path and its fields into a call of the matching operation and wraps the outcome
 * as an `ApiReply`. `dispatch` resolves the path, then checks the sign-in, then the fields, and
 * only then runs the handler, so a refused request changes no state here. Refusals leave as
 * exceptions, which `failureReply` turns into replies.
 */
import * as v from 'valibot'
import { operationFields } from '../../src/types/fields'
import { operationPaths } from '../../src/types/operationPaths'
import type { OperationName } from '../../src/types/operations'
import type { ApiReply } from '../../src/types/records'
import type { Call, Operations } from './operation'
import { MALFORMED, Refusal, refuse, UNKNOWN_PATH } from './refusal'

const WITHOUT_TOKEN: OperationName[] = ['login', 'register', 'getVerCode', 'getResetCode', 'resetPassword']

const namesByPath = new Map<string, OperationName>(
  Object.entries(operationPaths).map(([name, path]) => [path, name as OperationName]),
)

export function checkFields<Schema extends v.GenericSchema>(schema: Schema, fields: unknown) {
  // `typeof` also says 'object' for null and for arrays, so both need a test of their own.
  if (typeof fields !== 'object' || !fields || Array.isArray(fields))
    refuse('参数错误: 请求体不是 JSON 对象', MALFORMED)
  const result = v.safeParse(schema, fields)
  if (result.success) return result.output

  // The message names what was expected and never what came, which may be a password.
  const [issue] = result.issues
  const field = v.getDotPath(issue)
  if (issue.expected === 'never') refuse(`参数错误: 多余的字段 ${field}`, MALFORMED)
  if (issue.input === undefined) refuse(`参数错误: 缺少字段 ${field}`, MALFORMED)
  return refuse(`参数错误: ${field} 应为 ${issue.expected ?? issue.type}`, MALFORMED)
}

/** Carries out one operation of a cloud or a gateway. */
export function dispatch(operations: Operations, path: string, fields: unknown, call: Call): ApiReply {
  // The join paths come from the world's settings and win over the fixed table.
  const name = call.world.settings.joinPaths.includes(path) ? 'qrcodeAPI' : namesByPath.get(path)
  if (!name) refuse(`未知的接口: ${path}`, UNKNOWN_PATH)
  if (!WITHOUT_TOKEN.includes(name) && !call.isSignedIn) refuse('登录已失效，请重新登录', -1)
  checkFields(operationFields[name], fields)

  // A handler that returns nothing yields `{}` as content; without the fallback, `JSON.parse`
  // would get undefined and throw.
  const handler = operations[name] as (fields: unknown, call: Call) => unknown
  // Copied both ways: neither the list of requests nor a held reply may change with the state.
  const content = JSON.stringify(handler(structuredClone(fields), call) ?? {})
  return { code: 200, msg: '操作成功', content: JSON.parse(content) }
}

export function failureReply(error: unknown): ApiReply {
  // A `Refusal` keeps its own code; anything else is logged and becomes 500.
  if (error instanceof Refusal) return { code: error.code, msg: error.message }
  console.error(error)
  return { code: 500, msg: `模拟器出错: ${error instanceof Error ? error.message : error}` }
}
