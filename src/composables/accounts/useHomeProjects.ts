/*
 * Keeps the project list, the home being assigned and the marked project as one reactive object
 * for a pop-up. Opening sets the home and its present project, marking changes the choice, and
 * joining sends it to the cloud. A successful join closes the pop-up and then calls onJoined.
 */
import { reactive, ref, shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { HomeItem, Project } from '@/types/homes'
import type { Id } from '@/types/records'
import { ask, askNamed } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isChiefEngineer } from '@/utils/roles'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { sameValue } from '@/utils/values'

/** The engineer's projects, and putting a home into one. */
export function useHomeProjects(onJoined: () => unknown) {
  const projects = shallowRef<Project[]>()
  /** The home that the pop-up is open for. */
  const home = shallowRef<HomeItem>()
  const markedId = ref<Id>()

  const loading = useSingleFlight(async () => {
    projects.value = await askNamed('project', cloudApi.getProjectList, {})
  })

  function open(chosen: HomeItem) {
    home.value = chosen
    markedId.value = chosen.project_id
    // An empty list counts as loaded; only a missing one is requested again.
    if (!projects.value) void loading.run()
  }

  const joining = useSingleFlight(async () => {
    // Nothing is sent while the mark matches no loaded project, as with project_id 0 when no
    // project has that id.
    const project = projects.value?.find(({ project_id }) => sameValue(project_id, markedId.value))
    if (!project || !home.value) return
    const { home_id, home_name } = home.value
    if (!(await ask(cloudApi.updateHome, { home_id, home_name, project_id: project.project_id }))) return
    sayDone('加入成功!')
    // Reached only after acceptance, so a refused join leaves the pop-up open with its mark.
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
    mark: (id: Id) => void (markedId.value = id),
    close: () => void (home.value = undefined),
    join: joining.run,
  })
}

export type HomeProjects = ReturnType<typeof useHomeProjects>
