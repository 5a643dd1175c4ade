import type { GroupsFunc } from '@/types/scenes'

/** What the three styled cards take. A tap beside their own buttons is left to the host. */
export interface SceneCardProps {
  sceneData?: Partial<GroupsFunc> & { icon?: string; isFavor?: boolean }
  isControl?: boolean
}

export interface SceneCardEvents {
  clickedMore: []
  clickedFavor: []
}
