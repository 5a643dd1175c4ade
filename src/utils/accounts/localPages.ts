/** The web pages that ship with the app, by the number under which they are opened. */
export const LOCAL_PAGES = [
  { title: '隐私政策', path: '/hybrid/html/privacy_policy.html' },
  { title: '用户协议', path: '/hybrid/html/user_agreement.html' },
  { title: '反馈或建议', path: '/hybrid/html/suggest.html' },
]
