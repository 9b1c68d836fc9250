/*
 * Reads, sets and clears the marks by the name of the video. Nothing is kept here, so each call is
 * a request and its answer is the back-end's current one.
 */
import { RestClient } from '../rest/RestClient.ts'
import type { RestEnvelope } from '../rest/RestEnvelope.ts'

type MarkAnswer = RestEnvelope<string | null> & { status?: string | null }

/** Remembers which introduction videos the user has seen. Callers get the whole answer. */
export const VideoMarkService = {
  getVideoMarkStatus: (name: string): Promise<MarkAnswer> => RestClient.get({ url: pathOf(name) }, true),

  setVideoMarkStatus: (name: string, status: string): Promise<MarkAnswer> =>
    RestClient.handle({ url: pathOf(name), data: JSON.stringify({ infoMsgKeys: name, status }) }, true),

  clearAllVideoMarks: (): Promise<RestEnvelope> => RestClient.handle({ url: '/videoMark/clear', data: '{}' }, true),

  shouldShowVideo: (driveType: string, videoMarkName: string): Promise<RestEnvelope<boolean>> =>
    RestClient.get({ url: '/onboarding/video/show/', data: { driveType, videoMarkName } }, true),
}

/**
 * Encoded so that a space or slash in a name stays within one part of the path: "first steps"
 * gives /videoMark/first%20steps.
 */
function pathOf(name: string): string {
  return `/videoMark/${encodeURIComponent(name)}`
}
