import type { Control, HomeKind } from '../../../simulator'
import { functionNamed, roomNamed } from '../../../simulator/kit'

/** A ripple panel without rooms opens neither its devices nor its scenes. */
export function fillRipplePanel(control: Control) {
  const home = control.home('wifi')
  const lists = {
    房间配置: ['客厅', '餐厅'].map((name) => roomNamed(home, name).room_id),
    设备配置: ['客厅吊灯', '客厅窗帘', '餐厅吊灯'].map((name) => control.device(name).equipment_id),
    场景配置: home.scenes
      .filter(({ groups_func_name }) => ['回家', '离家'].includes(groups_func_name))
      .map(({ groups_func_id }, place) => [groups_func_id, place, place]),
  }
  for (const [key, list] of Object.entries(lists))
    functionNamed(control.device('客厅波纹面板'), key).value_range = JSON.stringify(list)
}

/** The usual home's figures and labels are short ones. */
export function widenTexts(control: Control) {
  functionNamed(control.device('客厅空调'), '温度').value = '26.5'
  functionNamed(control.device('客厅温湿度'), '室温').value = '-12.5'
  functionNamed(control.device('空气盒子'), 'CO2').value = '1520'
  const learnedKey = control.device('投影仪').equipment_act.find(({ act_name }) => act_name === '信号源')
  if (learnedKey) learnedKey.act_name = learnedKey.show_name = '切换信号源'
}

/** What a user has set up over the years. It exists on the phone alone, so no bad day may cost any of it. */
export function setUpOf(control: Control, kind: HomeKind = 'wifi') {
  const { home, floors, rooms, devices, scenes } = control.home(kind)
  const room_id = rooms[0]?.room_id
  const roomList = rooms.map(({ room_id, room_name }, id) => ({ id, room_id, room_name }))
  const roomOrder =
    floors.length > 1 ? floors.map(({ floor_id }) => ({ floor_id, list: roomList })) : roomList
  const deviceOrder = devices.slice(0, 2).map(({ equipment_id }, id) => ({ id, equipment_id }))
  const sceneOrder = scenes.slice(0, 2).map(({ groups_func_id }, id) => ({ id, groups_func_id }))
  const idOf = (name: string) => control.device(name).equipment_id

  return {
    [`${home}roomSort`]: roomOrder,
    [`${home}sceneRoomSort`]: roomOrder,
    [`${home}deviceSort`]: [{ room_id, sortArray: deviceOrder }],
    [`${home}PanelSort`]: [{ room_id, sortArray: [{ id: 0, equipment_id: idOf('客厅智慧屏') }] }],
    [`${home}SceneSort`]: [{ room_id, sortArray: sceneOrder }],
    [`${home}AutoSort`]: [{ room_id, sortArray: sceneOrder }],
    [`${home}aggregaSort`]: [{ id: 0, sort: 0 }],
    [`video_info${home}`]: [{ name: '门口', video_url: 'rtsp://127.0.0.1/door' }],
    device_aggregation13800000001: [0, 1],
    // Of a device without a switch for its alarms, which the walk would turn on.
    AlarmPush: [{ id: idOf('镜前灯'), status: false }],
    sceneImgs: [
      {
        id: scenes[0]?.groups_func_id,
        img: '/static/sceneBackImgs/sb-img-2.png',
        icon: '/static/sceneImgs/s-icon-2.png',
      },
    ],
    deviceImgSource: [{ id: idOf('镜前灯'), name: '', imgUrl: '' }],
    localFavoriteColor: [{ name: '', color: { h: 30, s: 80, b: 100 }, isEnble: true }],
    positionLocal: { cityName: '杭州', districtName: '西湖' },
    WiFiInfo: { name: '湖畔小院-2.4G' },
  }
}
