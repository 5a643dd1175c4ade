import { applianceTypes } from '../../src/utils/infrared/applianceTypes'
import { choice, defineFamily, device } from '../kit'

const [air, fan, tv, topBox] = applianceTypes
const HUB = '红外遥控器'

/** An appliance has its hub's hardware number. */
const ref_num = '00124B00000A0001'
const onHub = (model: string) => ({ parent: HUB, ref_num, model })

/** As the app saves one from a library code. */
const appliance = (name: string, type: (typeof applianceTypes)[number]) =>
  device(
    name,
    '影音室',
    type.category,
    type.rows().map((row) => ({ ...row, value: '' })),
    onHub(type.model),
  )

export default defineFamily({
  wifi: [
    device(HUB, '影音室', 63, [], { ref_num, panel: true, unlisted: true }),
    appliance('影音室空调', air),
    appliance('落地扇', fan),
    appliance('影音室电视', tv),
    appliance('机顶盒', topBox),
    device('投影仪', '影音室', 25, [choice('电源', ['电源'], '电源', { num: '0601' })], onHub('irprojector')),
  ],
})
