import { settings } from '@/settings'
import { operationPaths } from '@/types/operationPaths'
import type { ContentOf, FieldsOf, OperationName } from '@/types/operations'
import type { ApiReply } from '@/types/records'
import { sendRequest } from '@/utils/request'
import { cloudAddress } from '@/utils/serverChoice'

type FixedOperations = {
  [Name in Exclude<OperationName, 'qrcodeAPI'>]: (
    fields: FieldsOf<Name>,
  ) => Promise<ApiReply<ContentOf<Name>>>
}

const fixedOperations = Object.fromEntries(
  Object.entries(operationPaths).map(([name, url]) => [
    name,
    (data: Record<string, unknown> = {}) => sendRequest({ url, data }),
  ]),
) as Record<keyof typeof operationPaths, unknown> as FixedOperations

/** Joins a home. The path comes from a scanned code, so nothing is sent unless it is a join path. */
async function qrcodeAPI({ url, data }: { url: string; data: FieldsOf<'qrcodeAPI'> }) {
  if (!settings.joinPaths.includes(url)) throw new Error('Not a join path')
  return sendRequest<ContentOf<'qrcodeAPI'>>({ url, data })
}

/** The cloud sends the notifications, so in offline mode too it is the cloud that must stop. */
const enablePushNotifications: FixedOperations['enablePushNotifications'] = (data) =>
  sendRequest({ url: operationPaths.enablePushNotifications, data, address: cloudAddress() })

/** Every operation of the cloud and the gateway. Each completes with any reply and fails without one. */
export const cloudApi = { ...fixedOperations, enablePushNotifications, qrcodeAPI }
