/*
 * Maps an appliance type's model to the component of its remote, and declares the method through
 * which a host tells that remote to save.
 */
import { defineAsyncComponent } from '@/components/shared/asyncComponent'
import type { ApplianceType } from '@/utils/infrared/applianceTypes'

/** What a standard remote exposes to its host. It answers with the event `saveData`. */
export interface StandardRemote {
  saveRemoteControl(): void
}

const REMOTES = {
  irair: defineAsyncComponent(
    () => import('@/components/infrared-airconditioon-page/infrared-airconditioon-page.vue'),
  ),
  irfan: defineAsyncComponent(() => import('@/components/infrared-fan-page/infrared-fan-page.vue')),
  irtv: defineAsyncComponent(() => import('@/components/infrared-tv-page/infrared-tv-page.vue')),
  irsettopbox: defineAsyncComponent(
    () => import('@/components/infrared-topBox-page/infrared-topBox-page.vue'),
  ),
}

/**
 * The model has to be a key of REMOTES: 'irtv' yields the component from infrared-tv-page.
 */
export const standardRemoteOf = (type: ApplianceType) => REMOTES[type.model]
