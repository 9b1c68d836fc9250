import type { LearningActivityDocument } from '../document/LearningActivity.ts'
import { LearningActivityCodec } from '../document/LearningActivityCodec.ts'

/** An activity as a player needs it: with the addresses of its pictures. */
export async function loadActivity(id: string, base = '', lessonFolder?: string): Promise<LearningActivityDocument> {
  return LearningActivityCodec.addImageUrls(await LearningActivityCodec.fetchActivity(id, base, lessonFolder), base)
}
