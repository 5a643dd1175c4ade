import { useFrameListener } from '@/composables/useLiveFrames'
import { showModal } from '@/platform/feedback'
import { ask, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asList, asText } from '@/utils/values'

/**
 * Returns a function that asks for the gateway's IP addresses. They arrive as a frame, and only count when
 * asked for.
 */
export function useGatewayAddresses(options?: AskOptions) {
  let isAsked = false

  useFrameListener(({ action, payload }) => {
    if (action !== 'gwip' || !isAsked) return
    isAsked = false
    const content = asList(payload.gwip).map(asText).filter(Boolean).join(',')
    void showModal({ title: '网关IP', content: content || '网关没有报告IP地址', showCancel: false })
  })

  return async function showGatewayAddresses() {
    isAsked = true
    if (!(await ask(cloudApi.usergwIp, {}, { tag: '[网关IP]', ...options }))) isAsked = false
  }
}
