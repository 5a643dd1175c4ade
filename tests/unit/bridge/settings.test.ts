import { expect, test } from 'vitest'
import { defaultSettings } from '@/settings'
import { permittedUrl } from '../../../bridge/addresses'
import {
  checkSettings,
  realSettings,
  settingsFromEnvironment,
  unknownVariables,
} from '../../../bridge/settings'

const real = realSettings({ cloudUrl: 'https://cloud.example/cloud' })

test('reads the settings that the environment gives, and no others', () => {
  const environment = { APP_TEST_CLOUD_URL: 'https://t.example', APP_JOIN_PATHS: '/a, /b', APP_OTHER: 'x' }
  expect(settingsFromEnvironment(environment)).toEqual({
    testCloudUrl: 'https://t.example',
    joinPaths: ['/a', '/b'],
  })
  expect(unknownVariables(environment)).toEqual(['APP_OTHER'])
})

test('a slash at the end of an address does not end up before its paths', () => {
  const given = settingsFromEnvironment({
    APP_CLOUD_URL: 'https://cloud.example/cloud/',
    APP_HOTSPOT_URL: 'http://192.168.4.1/',
    APP_WEATHER_URL: 'https://weather.example/api/',
  })
  expect(realSettings(given)).toMatchObject({
    cloudUrl: 'https://cloud.example/cloud',
    cloudSocketUrl: 'wss://cloud.example/cloud/ws',
    hotspotUrl: 'http://192.168.4.1',
    weatherUrl: 'https://weather.example/api/',
  })
})

test.each([
  [{ cloudUrl: 'http://cloud.example/cloud' }, 'APP_CLOUD_URL must use https'],
  [{ cloudUrl: 'http://127.0.0.1.example/cloud' }, 'APP_CLOUD_URL must use https'],
  [{ cloudSocketUrl: 'ws://192.168.1.4/cloud/ws' }, 'APP_CLOUD_SOCKET_URL must use wss'],
  [{ hotspotUrl: 'http://8.8.8.8:9680' }, 'APP_HOTSPOT_URL must use https'],
  [{ updateUrl: 'update.example' }, 'APP_UPDATE_URL is not an address'],
  [{ cloudUrl: 'cloud.example:8443/cloud' }, 'APP_CLOUD_URL is not an address: it must begin with https://'],
  [{ cloudUrl: 'wss://cloud.example/cloud' }, 'APP_CLOUD_URL is not an address'],
  [
    { signallingUrl: 'https://calls.example' },
    'APP_SIGNALLING_URL is not an address: it must begin with wss://',
  ],
  [{ aesEncryptKey: 'short' }, /^APP_AES_ENCRYPT_KEY must have 16 letters or digits, and has 5 bytes$/],
  [{ aesEncryptIv: '' }, 'APP_AES_ENCRYPT_IV must have 16'],
  [{ aesDecryptKey: '0123456789abcde钥' }, 'APP_AES_DECRYPT_KEY must have 16'],
])('refuses the setting %o', (given, complaint) => {
  expect(() => checkSettings(real)).not.toThrow()
  expect(() => checkSettings({ ...real, ...given })).toThrow(complaint)
})

test.each([
  ['https://cloud.example/cloud/user/login', 'http', real],
  ['wss://cloud.example/cloud/ws', 'ws', real],
  ['http://192.168.1.9:8180/room/list', 'http', real],
  ['ws://10.0.0.9:8182/cloud/dws?home=1', 'ws', real],
  ['http://192.168.188.1:9680/smartconfig', 'http', real],
  ['http://127.0.0.2:8180/room/list', 'http', defaultSettings],
] as const)('connects to %s', (address, scheme, settings) => {
  expect(permittedUrl(address, scheme, settings).href).toBe(address)
})

test.each([
  ['http://cloud.example/cloud', real],
  ['https://cloud.example.evil.example/cloud', real],
  ['https://cloud.example@evil.example/cloud', real],
  ['https://cloud.example:444/cloud', real],
  ['http://192.168.1.1/admin', real],
  ['http://172.32.0.1:8180/', real],
  ['http://169.254.169.254:8180/', real],
  ['http://127.0.0.2:8180/', real],
  ['http://192.168.1.9:8180/', defaultSettings],
  ['nonsense', real],
])('does not connect to %s', (address, settings) => {
  expect(() => permittedUrl(address, 'http', settings)).toThrow('neither in the settings')
})
