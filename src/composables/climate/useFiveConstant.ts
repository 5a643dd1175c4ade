/*
 * Holds the state of a five-constant system: its hosts, the chosen host and that host's
 * sub-devices, split into terminals and mixing centres. The hosts come from the lists handed in at
 * setup, the sub-devices from a request that runs at setup, on a change of host and on
 * reconnection. Live frames are written into the same records, so the computed lists and functions
 * built on them follow without another load.
 */
import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { useReconnection } from '@/composables/useAppEvent'
import { useAcceptedValues, useLiveFrames } from '@/composables/useLiveFrames'
import type { LoadState } from '@/composables/useLoadState'
import { useDeviceRefresh } from '@/composables/useMissedValues'
import { useOvertakingFrames } from '@/composables/useOvertakingFrames'
import { toast } from '@/platform/feedback'
import type { Equipment, Floor, Room } from '@/types/records'
import { appEvents } from '@/utils/appEvents'
import { askDevices, type AskOptions } from '@/utils/ask'
import { takeValue } from '@/utils/cardState'
import { isHvacHost, isMixingCentre, takeKnxValue, terminalsByFloor } from '@/utils/climate/fiveConstant'
import { cloudApi } from '@/utils/cloudApi'
import { emptyDevice, isEmptyDevice, readDevices } from '@/utils/deviceRecord'
import { takeReading } from '@/utils/lateReports'
import { log } from '@/utils/log'
import { isChiefEngineer } from '@/utils/roles'
import { session } from '@/utils/session'
import { asRecords, sameValue } from '@/utils/values'
import { useClimateFunctions } from './useClimateFunctions'

/** What the devices tab hands to the system's pages. */
export interface HomeLists {
  floor?: Floor[]
  room?: Room[]
  device?: Equipment[]
}

interface Options {
  /** The event that tells the devices tab to load again. */
  onLeave: 'refreshData' | 'refreshPadData'
  showsTerminalsAlone?: () => boolean
}

/** The five-constant system behind its phone and pad pages. */
export function useFiveConstant(lists: HomeLists, { onLeave, showsTerminalsAlone }: Options) {
  const hosts = readDevices(asRecords(lists.device).filter(isHvacHost))
  // Without any host an empty device stands in, so the functions below have a record to read;
  // loading then stops before a request is made and the state stays "loaded".
  const host = shallowRef(hosts[0] ?? emptyDevice())
  const subDevices = shallowRef<Equipment[]>([])
  const terminals = computed(() => subDevices.value.filter((device) => !isMixingCentre(device)))

  const functions = useClimateFunctions(host, { withTypes: true })
  const power = functions.power('开关', { tag: '[开关控制]', elseFirst: true })
  // Used as the guard of the mode choice, so a refused tap also explains itself with a toast.
  function isRunning() {
    if (!power.isOn) toast('请先打开主机开关!')
    return power.isOn
  }

  const state = ref<LoadState>('loaded')
  const begin = useOvertakingFrames()

  async function loadSubDevices(options: AskOptions = { loading: 'loading...' }) {
    if (isEmptyDevice(host.value)) return
    // Collecting starts before the request, because a frame that arrives during it may be newer
    // than the list in the reply.
    const end = begin()
    state.value = 'loading'
    const list = await askDevices(
      cloudApi.getZhGatewaySubDevice,
      { equipment_id: host.value.equipment_id },
      { tag: '[暖通主机下的所有末端子设备]', ...options },
    )
    const frames = end()
    // Without collected frames this load gives up its result and leaves state and list untouched.
    if (!frames) return
    state.value = list ? 'loaded' : 'failed'
    // A failed load keeps the sub-devices already there; only the state tells of the failure.
    if (!list) return
    subDevices.value = list
    // The frames go in after the list has replaced the old one, so the values they carry win over
    // those of the reply.
    for (const frame of frames) takeKnxValue(list, frame, takeValue)
    takeReading(list)
  }
  void loadSubDevices()

  useLiveFrames((frame) => {
    log(showsTerminalsAlone?.() ? '[socket暖通末端消息]' : '[socket暖通消息]', frame)
    // Covers all hosts, not only the chosen one, so that switching to another finds its values up
    // to date.
    takeKnxValue([...hosts, ...subDevices.value], frame)
  })
  useAcceptedValues(() => [...hosts, ...subDevices.value])
  const refreshers = hosts.map((each) => useDeviceRefresh(each))
  useReconnection(() => {
    refreshers.forEach((refresh) => void refresh())
    // The empty options replace the default ones, so a reload after reconnection passes no loading
    // text.
    void loadSubDevices({})
  })
  // Fires when the page's scope ends, so the devices tab loads again only after the page is left.
  onScopeDispose(() => appEvents.emit(onLeave))

  return reactive({
    hosts,
    host,
    // Choosing the same host again reloads it but keeps its terminals on screen meanwhile.
    chooseHost(chosen: Equipment) {
      // Should the load fail, the last host's terminals must not show under this one's name.
      if (!sameValue(chosen.equipment_id, host.value.equipment_id)) subDevices.value = []
      host.value = chosen
      void loadSubDevices()
    },
    power,
    mode: functions.choice('模式', { tag: '[模式控制]', mayAct: isRunning }),
    hotWater: functions.plain('生活热水'),
    loadSubDevices,
    state,
    terminals,
    mixingCentres: computed(() => subDevices.value.filter(isMixingCentre)),
    floors: computed(() => terminalsByFloor(terminals.value, lists.floor ?? [], lists.room ?? [])),
    offersData: computed(() => isChiefEngineer(session.user) || session.user.debugging),
  })
}

export type FiveConstant = ReturnType<typeof useFiveConstant>
