export type FrameAction =
  | 'push_equipment'
  | 'push_knx_value'
  | 'push_value'
  | 'push_online'
  | 'equipment_status'
  | 'control_groups'
  | 'push_history'
  | 'push_music_list'
  | 'push_alarmInfo'
  | 'add_equipment'
  | 'add_panel'
  | 'add_handset_fit'
  | 'ir_button_num'
  | 'equipment_progress'
  | 'push_version'
  | 'err_progress'
  | 'login'
  | 'login2'
  | 'gwip'

/**
 * A live-update frame: one message that the server pushes over the socket. `topic` and `payload` are always
 * records; what they hold may be anything.
 */
export interface SocketMessage {
  action: FrameAction
  topic: {
    /** The device's `ref_num`. */
    number?: unknown
    /** A function's `num`, or its `state_num` in a KNX home. */
    num?: unknown
    /** The device's `equipment_id`. */
    info_id?: unknown
  }
  payload: Record<string, unknown>
}
