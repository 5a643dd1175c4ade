import { headersAt } from '@/platform/video'
import { asWholeNumber } from '@/utils/values'

/** What a camera's address says of its picture, in words for the user. Rejects when it doesn't answer. */
export async function getVideoSizeByUrl(url: string) {
  const headers = await headersAt(url)
  const type = headers.get('Content-type') ?? ''
  if (type === 'image/jpeg' || type === 'image/png') return '该URL指向图片而非视频'
  // Digits too: the commonest type is video/mp4.
  if (!/^video\/[a-z\d]+$/.test(type)) return '无法确定该URL所指向的文件类型'

  const width = asWholeNumber(headers.get('width'))
  const height = asWholeNumber(headers.get('height'))
  if (width === undefined || height === undefined) return '未能成功获取到视频的尺寸信息'
  return `视频宽度为${width}px，高度为${height}px`
}
