import type { ApplianceType } from './applianceTypes'
import { groupByLetter } from './brandIndex'
import { infraredCodeLibrary } from './infraredCodeLibrary'

const TABLES = {
  irair: infraredCodeLibrary.getInfraredAirCondition,
  irfan: infraredCodeLibrary.getInfraredFan,
  irtv: infraredCodeLibrary.getInfraredTV,
  irsettopbox: infraredCodeLibrary.getInfraredTopBox,
}

/** The brands of a type by first letter. This module brings the large tables with it. */
export const brandGroupsOf = (type: ApplianceType) => groupByLetter(TABLES[type.model]())
