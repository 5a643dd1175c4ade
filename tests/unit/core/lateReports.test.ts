// Random evenings with a device that reports late, or doesn't obey. A failure tells its evening's number and story.
import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { sent } from './records'
import { pass, startCore } from './startCore'

const [CURTAIN, LAMP, SHUTTER] = [7, 8, 34]
const EVENINGS = 40
/**
 * In milliseconds: the model lets an accepted command stand for this long, and the simulated
 * device obeys within the same span after the sending.
 */
const REPORT_DELAY = 10_000

interface Command {
  value: string
  /**
   * Missing until the server accepts the command; its presence is what marks acceptance.
   */
  lapsesAt?: number
  /** A position that was reported since it was sent tells more of a cover. */
  isOutspoken: boolean
}

/**
 * What two lists must show of one function: the newest accepted command that may still be reported; without one,
 * whatever was accepted, reported or read last. A cover's card goes by its switch or its position, whichever told
 * last; a list that was just read goes by the one that `readBySwitch` names.
 */
function plainRule(readBySwitch: boolean) {
  // In the order of sending, which decides what is older or newer. A command leaves when it is
  // refused, lapses or is overtaken by a report.
  let commands: Command[] = []
  // A value that was reported or read while a command still outranked it. It is shown once no such
  // command is left.
  let waiting: string | undefined
  const values = ['0', '0']
  const toldByCommand = [false, false]
  const toldBySwitch = [readBySwitch, readBySwitch]
  // `filter` makes a new array, so `pop` takes nothing out of `commands`.
  const accepted = () => commands.filter(({ lapsesAt }) => lapsesAt !== undefined).pop()

  function showWaiting() {
    if (waiting === undefined) return
    values.fill(waiting)
    toldByCommand.fill(false)
    waiting = undefined
  }

  return {
    values,
    isToldBySwitch: (list: number) => toldByCommand[list] || toldBySwitch[list],
    send(value: string) {
      const command: Command = { value, isOutspoken: false }
      commands.push(command)
      return command
    },
    refuse(command: Command) {
      commands = commands.filter((each) => each !== command)
      if (commands.length === 0) showWaiting()
    },
    accept(command: Command, now: number) {
      // Otherwise a report has decided since it was sent.
      if (!commands.includes(command)) return
      command.lapsesAt = now + REPORT_DELAY
      // A late reply to an older command must not bring its value back: with '1' and '2' sent and
      // '2' accepted first, accepting '1' changes nothing on show.
      if (command !== accepted()) return
      values.fill(command.value)
      toldByCommand.fill(!command.isOutspoken)
    },
    lapse(now: number) {
      const command = accepted()
      if (!command || command.lapsesAt! > now) return
      // What was sent before the lapsed command goes with it; what was sent after has no
      // acceptance yet and stays, so one call is enough.
      commands = commands.slice(commands.indexOf(command) + 1)
      showWaiting()
    },
    report(value: string) {
      const at = commands.findIndex((command) => command.value === value)
      // With '1' and '2' under way, a report of '1' only answers the first command, so both stay
      // and '1' waits. A report of '2', or of a value that nobody sent, clears the list and shows
      // at once.
      const isOlder = at >= 0 && commands.slice(at).some((command) => command.value !== value)
      commands = isOlder ? commands.slice(at) : []
      waiting = isOlder ? value : undefined
      if (isOlder) return
      values.fill(value)
      toldByCommand.fill(false)
      toldBySwitch.fill(true)
    },
    reportPosition() {
      // The acceptance may still be to come, so the mark stays on the command, where `accept` and
      // `read` find it.
      for (const command of commands) command.isOutspoken = true
      toldByCommand.fill(false)
      toldBySwitch.fill(false)
    },
    /** With `hasMoved`, a position was reported between request and reply. */
    read(list: number, value: string, hasMoved: boolean) {
      if (accepted()) waiting = value
      values[list] = accepted()?.value ?? value
      // Without an accepted command this compares undefined with false, and the list goes by what
      // was read.
      toldByCommand[list] = accepted()?.isOutspoken === false
      toldBySwitch[list] = readBySwitch && !hasMoved
    },
  }
}

/** The same row of numbers for the same seed. */
function diceOf(seed: number) {
  let state = 7919 * seed
  return function below(end: number) {
    // The product stays below 2 to the power of 53, so it is exact, and the state never becomes 0
    // because the modulus is prime. Seed 1 starts at 7919 and steps to 382258049, for which
    // `below(10)` gives 1.
    state = (48_271 * state) % 2_147_483_647
    return Math.floor((end * state) / 2_147_483_647)
  }
}

// `obeys` is the percentage of commands that the device carries out, apart from half of the
// refused ones, which never reach it. With `isTerse` the switch is never reported.
test.each([
  { name: 'a lamp that obeys late', category: LAMP, levels: 4, obeys: 100 },
  { name: 'a lamp that obeys now and then', category: LAMP, levels: 4, obeys: 50 },
  { name: 'a curtain that obeys now and then', category: CURTAIN, levels: 2, obeys: 50 },
  {
    name: 'a curtain that reports only its position',
    category: CURTAIN,
    levels: 2,
    obeys: 100,
    isTerse: true,
  },
  { name: 'such a curtain that seldom obeys', category: CURTAIN, levels: 2, obeys: 30, isTerse: true },
  { name: 'such a shutter', category: SHUTTER, levels: 2, obeys: 30, isTerse: true },
])('card and screen agree on $name', async ({ category, levels, obeys, isTerse }) => {
  const core = await startCore()
  const { useLiveDevices } = await import('@/composables/useLiveDevices')
  const { deviceCommand } = await import('@/utils/deviceCommand')
  const { cardState } = await import('@/utils/cardState')
  const { liveFrames } = await import('@/utils/liveFrames')

  async function spendEvening(evening: number) {
    const below = diceOf(evening)
    const rule = plainRule(category === SHUTTER)
    const device = { level: '0', busyUntil: 0 }
    /** What the device has told the server. */
    const server = { level: '0', position: '100', moves: 0 }

    let now = 0
    const events: { at: number; what: string; run: () => unknown }[] = []
    const plan = (at: number, what: string, run: () => unknown) => void events.push({ at, what, run })
    const story = [`evening ${evening}`]

    const scope = effectScope()
    const lists = scope.run(() => [useLiveDevices(), useLiveDevices()])!
    const releases = lists.map(({ handleFrame }) => liveFrames.join(handleFrame))
    const turns = [0, 0]
    const recordOf = (list: number) => lists[list]!.devices.value[0]!

    function tell(num: number, value: string) {
      liveFrames.tell({ action: 'push_equipment', topic: { number: 'A1', num }, payload: { value } })
    }

    function move(level: string) {
      device.level = level
      if (!isTerse) {
        // A terse device skips this, so the server keeps the switch at '0' and later lists carry
        // that stale value.
        rule.report((server.level = level))
        tell(1, level)
      }
      if (category === LAMP) return
      rule.reportPosition()
      server.moves++
      tell(2, (server.position = level === '1' ? '0' : '100'))
    }

    function read(list: number) {
      // The content is fixed at the request, though it arrives up to a second later. Reports in
      // between can therefore make it outdated, which is what `moves` detects.
      const functions = [sent.power(server.level), sent.position(server.position)]
      const content = { list: [sent.device(category, functions, { equipment_id: evening })] }
      const { moves } = server
      const turn = ++turns[list]!
      void lists[list]!.read('')
      const request = core.request()
      plan(now + below(1000), `list ${list} arrives`, () => {
        // A list takes only the newest reply.
        if (turn === turns[list]) rule.read(list, server.level, server.moves > moves)
        return request.reply({ code: 200, content })
      })
    }

    function send(level: string) {
      const record = recordOf(below(2))
      void deviceCommand(record, record.equipment_act[0], level)
      const request = core.request()
      const command = rule.send(level)
      const isAccepted = below(4) > 0
      plan(now + below(3000), `${level} is ${isAccepted ? 'accepted' : 'refused'}`, () => {
        if (isAccepted) rule.accept(command, now)
        else rule.refuse(command)
        return request.reply({ code: isAccepted ? 200 : 500 })
      })
      // The reply may also have been lost, and then the device has the command all the same.
      if ((!isAccepted && below(2) > 0) || below(100) >= obeys) return
      // The device obeys in the order of sending. If one command is due at 8000 and the next draws
      // 5000, the second also runs at 8000, after the first, because sorting keeps the order of
      // equal times.
      device.busyUntil = Math.max(device.busyUntil, now + below(REPORT_DELAY))
      plan(device.busyUntil, `the device obeys ${level}`, () => move(level))
    }

    function expectRule() {
      for (const list of [0, 1]) {
        const record = recordOf(list)
        const [power, position] = record.equipment_act
        expect(power!.value, story.join('\n')).toBe(rule.values[list])
        if (category === LAMP) continue
        // The two functions run opposite ways: an open cover has its switch at '1' and its
        // position at '0'.
        const isOpen = rule.isToldBySwitch(list) ? power!.value === '1' : position!.value === '0'
        expect(cardState(record).status, story.join('\n')).toBe(isOpen)
      }
    }

    function expectTruth() {
      for (const record of [0, 1].map(recordOf)) {
        if (!isTerse) expect(record.equipment_act[0]!.value, story.join('\n')).toBe(device.level)
        // A shutter is left out: after a list is read its card goes by the switch, which this
        // terse device never reports.
        if (category === CURTAIN)
          expect(cardState(record).status, story.join('\n')).toBe(device.level === '1')
      }
    }

    async function untilQuiet() {
      while (events.length > 0) {
        events.sort((one, other) => one.at - other.at)
        const { at, what, run } = events.shift()!
        await pass(at - now)
        now = at
        story.push(`${now} ${what}`)
        // Timers due at this very moment have already run in `pass`, so the model must lapse
        // before the event too.
        rule.lapse(now)
        await run()
        // During the first reads one list may still be empty, and there is nothing to compare yet.
        if (recordOf(0) && recordOf(1)) expectRule()
      }
      // A command accepted by the last event lapses exactly at the end of this wait, so both sides
      // end without a command in force.
      await pass(REPORT_DELAY)
      now += REPORT_DELAY
      rule.lapse(now)
      expectRule()
    }

    function readBoth() {
      read(0)
      read(1)
    }

    readBoth()
    await untilQuiet()
    let at = now
    for (let count = 0; count < 12; count++) {
      // Two gaps in three stay under a second, so commands often overlap with replies and reports
      // that are still under way.
      at += below(3) > 0 ? below(1000) : below(8000)
      const level = String(below(levels))
      const what = below(5)
      if (what < 3) plan(at, `${level} is sent`, () => send(level))
      else if (what === 3) plan(at, `${level} is set at the wall`, () => move(level))
      else plan(at, 'a list is asked for', () => read(below(2)))
    }
    await untilQuiet()
    // Nobody can know that a device didn't obey before it is read anew.
    if (obeys === 100) expectTruth()
    // Fresh lists replace what was only assumed from accepted commands, so even a device that
    // ignored some must now be shown as it is.
    readBoth()
    await untilQuiet()
    expectTruth()

    releases.forEach((release) => release())
    scope.stop()
  }

  for (let evening = 1; evening <= EVENINGS; evening++) await spendEvening(evening)
})
