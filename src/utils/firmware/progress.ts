/** The progress of a finished upgrade, which a device at rest reports too. */
export const UPGRADE_DONE = 100
const UPGRADE_FAILED = 500

/** Why an upgrade came to nothing, by the value of its `err_progress` frame. */
export const failedUpgradeText = (value: number | undefined) =>
  value === UPGRADE_FAILED ? '升级失败!' : '已是最新版本!'
