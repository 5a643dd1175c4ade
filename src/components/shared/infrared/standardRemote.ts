import { embeddedScreen } from '@/components/controlScreens'
import type { ApplianceType } from '@/utils/infrared/applianceTypes'

/** What a standard remote offers its host: it answers with the event `saveData`. */
export interface StandardRemote {
  saveRemoteControl(): void
}

const REMOTES = {
  irair: embeddedScreen('infrared-airconditioon-page'),
  irfan: embeddedScreen('infrared-fan-page'),
  irtv: embeddedScreen('infrared-tv-page'),
  irsettopbox: embeddedScreen('infrared-topBox-page'),
}

export const standardRemoteOf = (type: ApplianceType) => REMOTES[type.model]
