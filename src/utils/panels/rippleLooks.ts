// How a ripple panel draws a scene. The panel knows colours and icons by their places in these lists.

export interface SceneLook {
  /**
   * A place in `colorList`, counted from 0. `readKeyList` puts 0 where an entry brings no whole
   * number.
   */
  colour: number
  icon: number
}

/**
 * Equals the look that `readKeyList` gives to an entry that is a bare id.
 */
export const FIRST_LOOK: SceneLook = { colour: 0, icon: 0 }

/**
 * Entries store only the place, so moving or removing a colour would repaint scenes that are
 * already set: 2 means '#E2CC9D'.
 */
export const colorList = [
  { name: '琥珀黄', color: '#EAC24A' },
  { name: '浅金黄', color: '#F6D262' },
  { name: '米金色', color: '#E2CC9D' },
  { name: '铜棕色', color: '#C29764' },
  { name: '浅驼色', color: '#D7C6B5' },
  { name: '深褐色', color: '#644729' },
  { name: '咖啡棕', color: '#45392D' },
  { name: '墨灰蓝', color: '#4A4C5A' },
  { name: '铁灰蓝', color: '#464B52' },
  { name: '浅灰蓝', color: '#83ACE5' },
  { name: '天空蓝', color: '#90B2FC' },
]

/**
 * The place counts, not the number in the file name: 3 is rp-icon11.png and 7 is rp-icon10.png.
 */
export const iconList = [
  { name: '阅读', icon: '/static/RipplePanelImgs/rp-icon01.png' },
  { name: '舒适', icon: '/static/RipplePanelImgs/rp-icon02.png' },
  { name: '全开', icon: '/static/RipplePanelImgs/rp-icon03.png' },
  { name: '全关', icon: '/static/RipplePanelImgs/rp-icon11.png' },
  { name: '离家', icon: '/static/RipplePanelImgs/rp-icon04.png' },
  { name: '睡眠', icon: '/static/RipplePanelImgs/rp-icon05.png' },
  { name: '起夜', icon: '/static/RipplePanelImgs/rp-icon06.png' },
  { name: '会客', icon: '/static/RipplePanelImgs/rp-icon10.png' },
  { name: '观影', icon: '/static/RipplePanelImgs/rp-icon07.png' },
  { name: '用餐', icon: '/static/RipplePanelImgs/rp-icon08.png' },
  { name: '回家', icon: '/static/RipplePanelImgs/rp-icon09.png' },
]
