import { reactive, ref, shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { HomeItem, Project } from '@/types/homes'
import { ask, askNamed } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isChiefEngineer } from '@/utils/roles'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { asNumber, asText } from '@/utils/values'

/** The engineer's projects, and putting a home into one. */
export function useHomeProjects(onJoined: () => unknown) {
  const projects = shallowRef<Project[]>()
  /** The home that the pop-up is open for. */
  const home = shallowRef<HomeItem>()
  const markedId = ref<number>()

  const loading = useSingleFlight(async () => {
    const list = await askNamed('project', cloudApi.getProjectList, {})
    projects.value = list?.flatMap((row) => {
      const project_id = asNumber(row.project_id)
      return project_id === undefined ? [] : { project_id, project_name: asText(row.project_name) }
    })
  })

  function open(chosen: HomeItem) {
    home.value = chosen
    markedId.value = chosen.project_id
    if (!projects.value) void loading.run()
  }

  const joining = useSingleFlight(async () => {
    const project = projects.value?.find(({ project_id }) => project_id === markedId.value)
    if (!project || !home.value) return
    const { home_id, home_name } = home.value
    if (!(await ask(cloudApi.updateHome, { home_id, home_name, project_id: project.project_id }))) return
    sayDone('加入成功!')
    home.value = undefined
    onJoined()
  })

  if (isChiefEngineer(session.user)) void loading.run()

  return reactive({
    projects,
    home,
    markedId,
    isLoading: loading.isBusy,
    isJoining: joining.isBusy,
    open,
    mark: (id: number) => void (markedId.value = id),
    close: () => void (home.value = undefined),
    join: joining.run,
  })
}

export type HomeProjects = ReturnType<typeof useHomeProjects>
