// The exchange with a gateway on its own hotspot.
import { httpRequest, isOddReply, isTimeOut } from '@/platform/http'
import { settings } from '@/settings'
import { log } from '@/utils/log'
import { asRecord, asText } from '@/utils/values'

export const HOTSPOT_NAME = 'velmora_ap001'

export interface HotspotRequest {
  home: string
  ssid: string
  psk: string
}

type HotspotOutcome = { gwid: string } | 'odd' | 'timedOut' | 'unreached'

const post = (data: object) => httpRequest({ url: `${settings.hotspotUrl}/smartconfig`, data, onlyOk: true })

export async function sendConfigNetwork(request: HotspotRequest): Promise<HotspotOutcome> {
  try {
    const { action, gwid } = asRecord(await post({ action: 'smartconfig', ...request }))
    if (action !== 'smartconfig') return 'odd'
    // The rest of the reply may echo the password.
    log('发送请求成功', { gwid: asText(gwid) })
    return { gwid: asText(gwid) }
  } catch (failure) {
    log('发送请求失败', failure)
    if (isTimeOut(failure)) return 'timedOut'
    return isOddReply(failure) ? 'odd' : 'unreached'
  }
}

/** Tells the gateway that its answer has arrived. */
export function acknowledge() {
  post({ action: 'successful' }).then(
    () => log('状态发送请求成功'),
    (failure) => log('状态发送请求失败', failure),
  )
}
