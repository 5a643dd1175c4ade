export interface AlertProps {
  alertTitle?: string
  alertContent?: string
  cancelTitle?: string
  confirmTitle?: string
  /** The host's code for the pending action, handed back with `alertConfirm`. */
  alertType?: number
}

export interface AlertEvents {
  alertCancel: []
  alertConfirm: [alertType: number]
}
