/** An ICE candidate: its line, the index of its media line and its media id. */
export interface Candidate {
  candidate: string
  label: number | null
  id: string | null
}

interface PeerListener {
  onCandidate(candidate: Candidate): void
  onStream(stream: MediaStream): void
  onState(state: RTCPeerConnectionState): void
  /** A relay let nobody in, or can't be reached. Others may still connect. */
  onRelayError(error: { url: string; errorCode: number; errorText: string }): void
}

export type Peer = ReturnType<typeof openPeer>

/** The answering end of a WebRTC connection, which sends `local`. Throws where there is no WebRTC. */
export function openPeer(iceServers: RTCIceServer[], local: MediaStream, listener: PeerListener) {
  const connection = new RTCPeerConnection({ iceServers })
  connection.onicecandidate = ({ candidate }) => {
    if (!candidate?.candidate) return
    listener.onCandidate({
      candidate: candidate.candidate,
      label: candidate.sdpMLineIndex,
      id: candidate.sdpMid,
    })
  }
  connection.onicecandidateerror = ({ url, errorCode, errorText }) =>
    listener.onRelayError({ url, errorCode, errorText })
  connection.onconnectionstatechange = () => listener.onState(connection.connectionState)
  connection.ontrack = ({ streams: [stream] }) => stream && listener.onStream(stream)
  for (const track of local.getTracks()) connection.addTrack(track, local)

  return {
    /** Returns the answer to an offer, both as SDP. */
    async answer(sdp: string) {
      await connection.setRemoteDescription({ type: 'offer', sdp })
      await connection.setLocalDescription(await connection.createAnswer())
      return connection.localDescription?.sdp ?? ''
    },
    /** One that can't be used is dropped: others may still connect. */
    addCandidate({ candidate, label, id }: Candidate) {
      connection.addIceCandidate({ candidate, sdpMLineIndex: label, sdpMid: id }).catch(() => {})
    },
    close: () => connection.close(),
  }
}
