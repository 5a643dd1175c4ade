import { defineOperations, refuse, type Home } from '../kit'

function gatewayOf(home: Home) {
  return home.gateway.gwid === '' ? refuse('该家庭还未绑定网关') : home.gateway
}

export default defineOperations({
  usergwIp(_, { world, home }) {
    const { gwid } = gatewayOf(home)
    const gwip = world.gateways.filter((gateway) => gateway.gwid === gwid).map(({ address }) => address)
    world.push(home, 'gwip', {}, { gwip })
  },

  // Cloud and gateway share one state here, so there is never anything to copy.
  knxSyncInfo: (_, { managedHome }) => void gatewayOf(managedHome),

  debugOpen({ types }, { home }) {
    gatewayOf(home).debugLog = types === 1
  },

  // Having a home to manage is all that adding a gateway asks for.
  cUserHome: (_, call) => void call.managedHome,
})
