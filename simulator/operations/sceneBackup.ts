/*
 * Backs up a home's scenes and restores them. They are cloned in both directions, so later edits
 * don't reach the backup and it can be restored repeatedly. An empty time means no backup was
 * made.
 */
import { defineOperations, defineStore, refuse, type Home } from '../kit'

/** A home has one backup, which the next replaces. */
const backupOf = defineStore<Home, { time: string; scenes: Home['scenes'] }>(() => ({ time: '', scenes: [] }))

export default defineOperations({
  getBackupData: (_, { home }) => ({ time: backupOf(home).time }),

  backupSceneData(_, { managedHome }) {
    const time = String(Math.floor(Date.now() / 1000))
    Object.assign(backupOf(managedHome), { time, scenes: structuredClone(managedHome.scenes) })
  },

  restoreSceneData(_, { managedHome }) {
    const { time, scenes } = backupOf(managedHome)
    if (time === '') refuse('没有可恢复的备份')
    managedHome.scenes = structuredClone(scenes)
  },
})
