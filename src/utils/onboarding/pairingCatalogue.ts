// How each product is put into pairing mode. The pictures are drawn from the paths named here.
export interface PairingEntry {
  /** The product's picture; may be empty. */
  image: string
  name: string
  /**
   * Already numbered when there are several steps, so a reader of this list adds no numerals of
   * its own. It is empty for a product that is listed without instructions.
   */
  content: string[]
  /** The first illustrates the steps, the second shows the products to which they apply as well. */
  imgList: string[]
}

interface PairingFamily {
  type: string
  list: PairingEntry[]
}

/**
 * Indexed by a step's position, so a list can have at most five steps: a sixth would begin with
 * "undefined". The door lock's list uses all five.
 */
const NUMERALS = '①②③④⑤'

const picture = (kind: string, view: string) => `/static/addDeviceImgs/${kind}-${view}.png`

/**
 * Steps get numerals only when there are two or more; a single one is passed through as it is. The
 * order of `views` matters, because `imgList` is read by position: 'steps' comes before 'range'.
 * For example, kind 'wallPanel' with both views gives wallPanel-product.png as `image`, then
 * wallPanel-steps.png and wallPanel-range.png. An empty kind leaves `image` empty and must come
 * without views, since their paths would lack the kind.
 */
const entry = (
  name: string,
  kind: string,
  steps: string[],
  ...views: ('steps' | 'range')[]
): PairingEntry => ({
  image: kind && picture(kind, 'product'),
  name,
  content: steps.length > 1 ? steps.map((step, at) => `${NUMERALS[at]}  ${step}`) : steps,
  imgList: views.map((view) => picture(kind, view)),
})

const SCAN = '在首页点击添加设备，等待设备出现'
/**
 * The key's name goes into the second step: `holding('旋钮')` ends up in `content` with "②
 * 长按旋钮5秒，直到指示灯快闪" between the power and search steps.
 */
const holding = (key: string) => ['接通设备电源', `长按${key}5秒，直到指示灯快闪`, SCAN]
const ON_SCREEN = ['接通电源，等待屏幕启动', '在屏幕上打开设置', '选择网络设置，点击入网', SCAN]
const BY_POWER = ['连续断电、通电5次，每次间隔2秒', '灯光闪烁3次后进入配网状态', SCAN]
const BY_BATTERY = ['装入电池', '长按复位键5秒，直到指示灯快闪', SCAN]
/**
 * Still an array, because `entry` counts and maps steps. Being a single step, it isn't copied, so
 * the entries that use it share this very array, and changing one's `content` would change the
 * others'.
 */
const BY_ITSELF = ['首次通电后自动进入配网状态，在首页点击添加设备即可']

/**
 * Built once, when the module loads, so the helpers and step lists must stand above it. Several
 * products may share a kind and thus a picture, so neither identifies an entry.
 */
export const pairingCatalogue: PairingFamily[] = [
  {
    type: '智能面板',
    list: [
      entry('开关面板系列', 'wallPanel', holding('任意按键'), 'steps', 'range'),
      entry('场景面板系列', 'wallPanel', holding('左上角按键'), 'steps', 'range'),
      entry('温控面板', 'thermostat', holding('模式键'), 'steps'),
      entry('旋钮面板', 'knobPanel', holding('旋钮'), 'steps'),
      entry('波纹面板系列', 'ripplePanel', holding('任意按键'), 'steps', 'range'),
      entry('新风面板', 'freshAirControl', holding('风速键'), 'steps'),
      entry('WiFi面板', 'wifiPanel', holding('设置键'), 'steps'),
    ],
  },
  {
    type: '智能屏',
    list: [
      entry('智慧屏', 'screenGateway', ON_SCREEN, 'steps'),
      entry('数字屏', 'digitalScreen', ON_SCREEN, 'steps'),
      entry('波纹屏', 'rippleScreenPanel', ON_SCREEN, 'steps'),
    ],
  },
  {
    type: '智能照明',
    list: [
      entry('筒射灯系列', 'spotlight', BY_POWER, 'steps', 'range'),
      entry('调光驱动', 'relay', holding('配网键'), 'steps'),
      entry('彩光灯', 'colourLamp', BY_POWER, 'steps'),
      entry('吸顶灯', 'lamp', BY_POWER),
      entry('吊灯', 'lamp', BY_POWER),
      entry('磁吸轨道灯', 'spotlight', BY_POWER),
      entry('格栅灯', 'spotlight', BY_POWER),
      entry('泛光灯', 'lamp', BY_POWER),
      entry('色温灯带', 'lamp', BY_ITSELF),
      entry('彩光灯带', 'colourLamp', BY_ITSELF),
    ],
  },
  {
    type: '智能窗帘',
    list: [
      entry('开合帘电机', 'curtain', holding('电机设置键'), 'steps'),
      entry('卷帘电机', 'rollerShutter', holding('电机设置键'), 'steps'),
      entry('梦幻帘电机', '', []),
      entry('百叶帘电机', '', []),
    ],
  },
  {
    type: '智能周边',
    list: [
      entry('智能插座', 'socket', holding('开关键'), 'steps'),
      entry('通断器', 'relay', holding('配网键'), 'steps'),
      entry('红外遥控器', 'infraredHub', holding('复位键'), 'steps'),
      entry('人体传感器', 'motionSensor', BY_BATTERY, 'steps'),
      entry('门磁传感器', 'doorSensor', BY_BATTERY, 'steps'),
      entry('水浸传感器', 'waterSensor', BY_BATTERY, 'steps'),
      entry('烟雾报警器', 'smokeSensor', BY_BATTERY, 'steps'),
      entry('燃气报警器', 'gasSensor', holding('自检键'), 'steps'),
      entry('温湿度传感器', 'thermometer', BY_BATTERY, 'steps'),
      entry('紧急按钮', 'panicButton', BY_BATTERY, 'steps'),
      entry('人体存在雷达', 'presenceRadar', holding('复位键'), 'steps'),
      entry('空气盒子', 'airBox', holding('顶部按键'), 'steps'),
      entry(
        '智能门锁',
        'doorLock',
        ['唤醒门锁键盘', '进入菜单', '验证管理员身份', '选择网络设置，加入网络', SCAN],
        'steps',
      ),
      entry('声光报警器', '', holding('复位键')),
      entry('推窗器', '', holding('设置键')),
      entry('阀门机械手', '', holding('开关键')),
      entry('空调网关', '', BY_ITSELF),
      entry('背景音乐主机', '', ON_SCREEN),
    ],
  },
]
