import { toast } from '@/platform/feedback'
import type { AccountFields, FormRule } from '@/utils/accounts/formRules'

/** Returns whether the fields may be sent, and tells the user what is wrong when they may not. */
export function checkForm(rule: FormRule, fields: AccountFields) {
  const complaint = rule(fields)
  if (complaint) toast(complaint, { position: 'bottom', duration: 1500 })
  return !complaint
}
