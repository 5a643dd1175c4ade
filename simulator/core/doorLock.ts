// What a door lock knows and does by itself.
import { createCipheriv, randomInt } from 'node:crypto'
import type { LockMemberDetail } from '../../src/types/deviceRecords'
import type { Command } from './devicePlan'
import { functionNamed } from './devices'
import { refuse } from './refusal'
import { defineStore, type Device } from './state'

export const OPENING_PASSWORD = '246810'
/** The model that computes its visitors' passwords from a key that the app gave it. */
export const KEYED_MODEL = 'tqrvbzkd-B207'
/** The unlock ID under which a lock records a remote opening. */
export const REMOTE_ID = '1000'

const STEP_MS = 300_000
const TRIALS_BEFORE_ALARM = 3

export const lockMembersOf = defineStore<Device, LockMemberDetail[]>(() => [])
const memoryOf = defineStore<Device, { failures: number; issued?: { password: string; at: number } }>(() => ({
  failures: 0,
}))

function keyedPassword(lock: Device, now: number) {
  const key = Buffer.from(functionNamed(lock, '动态密钥').value, 'hex').subarray(0, 16)
  if (key.length < 16 || key.every((byte) => byte === 0)) return undefined
  const block = Buffer.alloc(16)
  block.write(lock.ref_num, 'hex')
  for (const at of [8, 12]) block.writeUInt32BE(Math.floor(now / STEP_MS), at)
  const sealed = createCipheriv('aes-128-ecb', key, null).setAutoPadding(false).update(block)
  return Array.from({ length: 8 }, (_, at) => (sealed.readUInt8(at) ^ sealed.readUInt8(at + 8)) % 10).join('')
}

/** Whether the lock opens for a visitor who types these digits. It forgives one time step. */
export function admitsVisitor(lock: Device, digits: string, now = Date.now()) {
  if (lock.model === KEYED_MODEL)
    return [now, now - STEP_MS].some((time) => keyedPassword(lock, time) === digits)
  const { issued } = memoryOf(lock)
  return issued?.password === digits && now - issued.at < STEP_MS
}

function openRemotely({ world, device, fn, value, report }: Command) {
  const memory = memoryOf(device)
  if (value !== OPENING_PASSWORD) {
    if (++memory.failures % TRIALS_BEFORE_ALARM === 0) report('试错报警', 0)
    refuse('开门密码错误')
  }
  memory.failures = 0
  world.after(1200, () => {
    report(fn, 1)
    report('开门记录', REMOTE_ID)
  })
}

function issuePassword({ world, device, fn, report }: Command) {
  const password = String(randomInt(10_000_000, 100_000_000))
  memoryOf(device).issued = { password, at: Date.now() }
  world.after(1200, () => report(fn, password))
}

export function obeyAsLock(command: Command) {
  const { device, fn, accept } = command
  if (fn.act_name === '远程开门') openRemotely(command)
  else if (fn.act_name === '动态密钥' && device.model !== KEYED_MODEL) issuePassword(command)
  else accept()
}
