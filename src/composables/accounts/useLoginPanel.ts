/*
 * Keeps one login form beside a registration and a reset form, whose accepted phone and password
 * are copied into the login, leaving the user to submit it.
 */
import { ref } from 'vue'
import { toast } from '@/platform/feedback'
import type { AccountFields } from '@/utils/accounts/formRules'
import { sayDone } from '@/utils/sayDone'
import { useCodeForm, type CodeForm } from './useCodeForm'
import { useCountdown } from './useCountdown'
import { useLogin } from './useLogin'

/** Login, registration and password reset in one panel. The latter two hand their result to the login. */
export function useLoginPanel() {
  const tab = ref<'login' | 'registration'>('login')
  const isResetting = ref(false)
  const login = useLogin()
  // Both forms receive this same countdown, so moving from one to the other doesn't start a fresh
  // one.
  const common = { countdown: useCountdown(), namesFailure: true }

  function handOver(form: CodeForm, { phone, password }: AccountFields) {
    Object.assign(login.fields, { phone, password })
    form.clear()
    tab.value = 'login'
    isResetting.value = false
  }

  // The type is written out because the callback refers to the constant inside its own
  // initializer.
  const registration: CodeForm = useCodeForm('registration', {
    ...common,
    onAccepted(fields) {
      sayDone('注册成功!', 500)
      handOver(registration, fields)
    },
  })

  const reset: CodeForm = useCodeForm('reset', {
    ...common,
    onAccepted(fields) {
      toast('密码重置成功!', { mask: true, duration: 1500 })
      handOver(reset, fields)
    },
  })

  return { tab, isResetting, ...login, registration, reset }
}
