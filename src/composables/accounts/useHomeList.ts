import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useLoadState } from '@/composables/useLoadState'
import type { HomeItem } from '@/types/homes'
import type { Id } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { checkCurrentHome } from '@/utils/currentHome'
import { asId, namesRecord } from '@/utils/ids'
import { session } from '@/utils/session'
import { asNumber, asRecords, asText, sameValue } from '@/utils/values'

const PAGE_SIZE = 20

function readHomes(list: unknown): HomeItem[] {
  return asRecords(list).flatMap((row) => {
    const home_id = asId(row.home_id)
    if (home_id === undefined) return []
    return {
      home_id,
      home: asText(row.home),
      home_name: asText(row.home_name),
      home_role: asNumber(row.home_role) ?? 1,
      project_id: asId(row.project_id) ?? 0,
    }
  })
}

const isOwnHome = ({ home, home_role }: HomeItem) =>
  home === session.user.home && home_role === session.user.home_role

/** The account's homes, a page at a time. With `remembersCurrent`, a search can't hide the current one's name. */
export function useHomeList({ remembersCurrent }: { remembersCurrent: boolean }) {
  const search = ref('')
  const homes = shallowRef<HomeItem[]>([])
  const currentId = ref<Id>()
  const current = shallowRef<HomeItem>()
  /** The query that the rows belong to. It advances only on success, so a refused page is requested again. */
  const shown = shallowRef({ search: '', page: 0, pageCount: 0 })
  const { isLoading, hasFailed, follow } = useLoadState()
  const hasMore = computed(() => shown.value.page < shown.value.pageCount)

  const load = (search: string, page: number) =>
    follow(ask(cloudApi.homeListPage, { search, page }), (reply) => {
      const earlier = page === 1 ? [] : homes.value
      const added = readHomes(reply.list).filter(
        (home) => !earlier.some((old) => sameValue(old.home_id, home.home_id)),
      )
      homes.value = [...earlier, ...added]
      shown.value = { search, page, pageCount: Math.ceil((asNumber(reply.count) ?? 0) / PAGE_SIZE) }
      currentId.value = namesRecord(reply.home_id) ? reply.home_id : undefined

      const candidates = remembersCurrent ? [...homes.value, current.value] : homes.value
      current.value = candidates.find((home) => sameValue(home?.home_id, currentId.value))
      if (search === '' && !homes.value.some(isOwnHome)) void checkCurrentHome()
    })

  const reload = () => load(search.value, 1)

  function loadMore() {
    if (hasMore.value && !isLoading.value) void load(shown.value.search, shown.value.page + 1)
  }

  watch(search, reload, { immediate: true })

  // The list that follows a change of home may fail, and the home that was left must not stay marked.
  watch(
    () => session.user.home,
    (key) => {
      current.value = homes.value.find(({ home }) => key !== '' && home === key)
      currentId.value = current.value?.home_id
    },
  )

  return reactive({ search, homes, currentId, current, isLoading, hasFailed, hasMore, reload, loadMore })
}

export type HomeList = ReturnType<typeof useHomeList>
