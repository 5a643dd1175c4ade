/*
 * Compares the installed build with the newest one in a version file fetched from the settings'
 * address, then acts by platform. iOS is sent to the store page, while other platforms download
 * and install the package once the user agrees. The check stays busy through download and
 * installation, because each step is awaited.
 */
import { ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useLatest } from '@/composables/useLatest'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { showModal, toast } from '@/platform/feedback'
import { httpRequest } from '@/platform/http'
import { downloadPackage, installPackage } from '@/platform/packages'
import { openExternal, restartApp, system } from '@/platform/system'
import { settings } from '@/settings'
import { isSafePackageAddress, newestBuild, percentOf } from '@/utils/accounts/appVersions'
import { NO_REPLY } from '@/utils/ask'
import { log } from '@/utils/log'

/** Looks for a newer build and fetches it. Phones know their package's address; pads are told theirs. */
export function useAppUpdate({ packageFrom }: { packageFrom: 'settings' | 'versionFile' }) {
  /** There while a download runs; it has no percentage while the size is unknown. */
  const download = ref<{ percent?: string }>()
  const beginCheck = useLatest()

  async function install(file: Blob) {
    try {
      if ((await installPackage(file)) === 'installed') restartApp()
      else toast('升级包已下载，请打开它完成安装', { duration: 3000 })
    } catch (error) {
      // An Error's message isn't enumerable, so JSON.stringify would print {} without this copy.
      toast(`安装升级包失败:${JSON.stringify(error instanceof Error ? { message: error.message } : error)}`)
    }
  }

  async function fetchAndInstall(url: string) {
    if (!isSafePackageAddress(url)) return toast('升级包的地址不安全，已停止下载')
    // The empty object marks the download as running before the first progress report.
    download.value = {}
    const { status, file } = await downloadPackage(url, (received, total) => {
      download.value = { percent: percentOf(received, total) }
    })
    if (file) await install(file)
    else
      void showModal({
        content: `下载升级包失败，请手动去站点下载安装，错误码: ${status}`,
        showCancel: false,
      })
    // Also reached after a failed installation, since install catches its errors.
    download.value = undefined
  }

  const { run: check, isBusy } = useSingleFlight(async () => {
    const isCurrent = beginCheck()
    const versionFile = await httpRequest({ url: settings.updateUrl, method: 'GET' }).catch(() => undefined)
    // A check that has been superseded ends here without a message.
    if (!isCurrent()) return

    const newest = newestBuild(versionFile, system.platform)
    if (!newest) toast(NO_REPLY)
    else if (newest.versionCode <= system.versionCode) {
      // An equal build counts as current: with 120 installed, 120 stops here and 121 goes on.
      toast(`当前已是最新版本:${system.versionName}`, { duration: 3000 })
    } else if (system.platform === 'ios') {
      const storePage = `https://apps.apple.com/app/id${settings.appStoreId}`
      await openExternal(storePage).catch((error) => log('[打开App Store失败]', error))
    } else if (await askConfirm('检测到新的版本，是否确定下载新版本?')) {
      await fetchAndInstall(packageFrom === 'settings' ? settings.packageUrl : newest.url)
    }
  })

  return { check, isBusy, download }
}
