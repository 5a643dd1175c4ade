/**
 * The settings of the build, with the simulator's values. Each is changed by the environment
 * variable of its name: `cloudUrl` by APP_CLOUD_URL. Lists are written with commas.
 * The bridge connects to the hosts of the settings whose names end in "Url", and to gateways.
 */
export const defaultSettings = {
  cloudUrl: 'http://127.0.0.1:8170/cloud',
  cloudSocketUrl: 'ws://127.0.0.1:8170/cloud/ws',
  testCloudUrl: 'http://127.0.0.1:8171/cloud',
  testCloudSocketUrl: 'ws://127.0.0.1:8171/cloud/ws',
  /** The door stations' signalling socket, without its query. */
  signallingUrl: 'ws://127.0.0.1:8170/new_wss',
  /** The socket that brings push notifications; empty where there is none. */
  pushUrl: 'ws://127.0.0.1:8170/push',
  /** Where the phones' push services reach whoever runs this program: a "mailto:" or "https:" address. */
  pushContact: 'https://example.com/',
  weatherUrl: 'http://127.0.0.1:8170/weather',
  weatherKey: 'SimWeatherKey001',
  /** The version file. */
  updateUrl: 'http://127.0.0.1:8170/update/version_VELMORA_Tarvoli.xml',
  /** The phone's package. */
  packageUrl: 'http://127.0.0.1:8170/update/VELMORA_Tarvoli.apk',
  appStoreId: '0000000000',
  /** The app's number with the filing authority, and where the public can look it up. */
  filingNumber: '示例ICP备00000000号',
  filingSite: 'https://beian.miit.gov.cn/',
  /** A new gateway on its own hotspot, without a path. */
  hotspotUrl: 'http://127.0.0.1:8170',
  /** The socket that simulates the phone's Bluetooth, Wi-Fi and location; empty where there is none. */
  radioUrl: 'ws://127.0.0.1:8170/radio',
  aesEncryptKey: 'SimEncryptKey001',
  aesEncryptIv: 'SimEncryptIv0001',
  aesDecryptKey: '0123456789abcdef',
  /** The key of the one home whose devices may be given other pictures. */
  pictureChoiceHome: 'Hk4pRw9XbN2mQz7cYf5LtV3sJa',
  /** The operations that a scanned code may name. */
  joinPaths: ['/userhome/join'],
  /** The relay for calls. Empty where there is none: a simulated door station is reached directly. */
  turnHost: '',
  turnUser: '',
  turnCredential: '',
  /** This machine's address from which gateways are searched; 0.0.0.0 reaches the real network. */
  searchAddress: '127.0.0.1',
}

export type Settings = typeof defaultSettings

// The page is given its settings when it is built and when it is served, so one build fits many servers.
const { appSettings } = globalThis as { appSettings?: Partial<Settings> }

export const settings: Readonly<Settings> = { ...defaultSettings, ...appSettings }
