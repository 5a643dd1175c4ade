// Form validation. Each rule returns its error text, or nothing.

export interface AccountFields {
  phone: string
  password: string
  code: string
}

export type FormRule = (fields: AccountFields) => string | undefined

const SHORTEST_PASSWORD = 4

const required =
  (field: keyof AccountFields, complaint: string): FormRule =>
  (fields) =>
    fields[field] === '' ? complaint : undefined

const inOrder =
  (...rules: FormRule[]): FormRule =>
  (fields) =>
    rules.map((rule) => rule(fields)).find(Boolean)

const hasPhone = required('phone', '请输入手机号!')
const hasPassword = required('password', '请输入密码!')
const hasCode = required('code', '请输入验证码!')

/** New passwords obey it too: the login would never send a shorter one. */
const isLongEnough: FormRule = ({ password }) =>
  password.length < SHORTEST_PASSWORD ? '密码不正确!' : undefined

export const formRules = {
  login: inOrder(required('phone', '用户名不能为空!'), isLongEnough),
  registrationCode: inOrder(hasPhone, isLongEnough),
  registration: inOrder(hasPhone, isLongEnough, hasCode),
  resetCode: inOrder(hasPhone, hasPassword, isLongEnough),
  reset: inOrder(hasPhone, hasPassword, isLongEnough, hasCode),
  /** Leaves an unfilled form to the cloud's answer. */
  lenientReset: (fields) => (fields.password === '' && fields.code === '' ? undefined : isLongEnough(fields)),
} satisfies Record<string, FormRule>
