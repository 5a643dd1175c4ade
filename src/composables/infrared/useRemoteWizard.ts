import { ref, shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { showActionSheet, toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import type { ApplianceType } from '@/utils/infrared/applianceTypes'
import { brandGroupsOf } from '@/utils/infrared/brandGroups'
import { brandByCode, UNKNOWN_BRAND, type Brand } from '@/utils/infrared/brandIndex'
import { brandNumOf } from '@/utils/infrared/infraredCodes'
import { matchRemote } from '@/utils/infrared/infraredRequests'
import type { IrActRow } from '@/utils/infrared/keyTables'
import { useApplianceSaving } from './useApplianceSaving'
import { useRecognition } from './useRecognition'

interface WizardSteps {
  /** The controller has accepted a brand that was picked or recognised. */
  onBrand: () => void
  /** The user would rather teach the buttons. */
  onCustom: () => void
  onSaved: () => void
}

/** From a brand to a saved appliance of one type. The view decides which of its pages is in front. */
export function useRemoteWizard(controller: () => Equipment, type: ApplianceType, steps: WizardSteps) {
  const groups = brandGroupsOf(type)
  /** What the controller has accepted: an appliance is saved with that code, so no other may be shown. */
  const selected = shallowRef<{ brand: Brand; code: string }>()
  const isNaming = ref(false)
  const saveAppliance = useApplianceSaving(controller, steps.onSaved)
  let lastAsked = 0
  let lastAccepted = 0

  async function match(brand: Brand, code: string) {
    const own = ++lastAsked
    if (!(await matchRemote(controller(), type, brandNumOf(code))) || own < lastAccepted) return false
    lastAccepted = own
    selected.value = { brand, code }
    return true
  }

  async function chooseBrand(brand: Brand | undefined, code = brand?.codeList[0]) {
    if (!brand || code === undefined) toast(UNKNOWN_BRAND)
    else if (await match(brand, code)) steps.onBrand()
  }

  const chooseCode = async (code: string) => !!selected.value && match(selected.value.brand, code)

  const recognition = useRecognition({
    listen: () => matchRemote(controller(), type, ''),
    find: (libraryCode) => brandByCode(groups, libraryCode),
    onFound: ({ brand, code }) => void chooseBrand(brand, code),
  })

  async function offerOtherWays(title?: string) {
    const chosen = await showActionSheet(['自定义', '识别未知遥控器'], title)
    if (chosen === 0) steps.onCustom()
    if (chosen === 1) recognition.open()
  }

  const { run: save } = useSingleFlight(async (name: string, rows: IrActRow[]) => {
    const shown = selected.value
    // An appliance gets the code that its controller was given last, maybe by another phone.
    if (!shown || !(await match(shown.brand, shown.code))) return
    if (await saveAppliance(name, type.model, rows)) isNaming.value = false
  })

  return { groups, selected, recognition, isNaming, chooseBrand, chooseCode, offerOtherWays, save }
}
