/*
 * Runs findVideo over a table of addresses, each with the player it should give, or undefined
 * where there is no video to play.
 */
import { expect, test } from 'vitest'
import { findVideo } from './findVideo.ts'

/**
 * Every accepted form of a YouTube address ends in this one, and other parameters such as a start
 * time are dropped.
 */
const tube = (id: string) => `https://www.youtube-nocookie.com/embed/${id}?enablejsapi=1&rel=0`

test.each([
  ['https://www.youtube.com/watch?list=a&v=abc_-123', tube('abc_-123')],
  ['//youtu.be/abc123?t=4', tube('abc123')],
  ['http://www.youtube.com/embed/abc123', tube('abc123')],
  ['https://www.youtube.com/live/abc123?si=x', tube('abc123')],
  ['https://www.youtube.com/playlist?list=abc123', undefined],
  ['https://v.youku.com/v_show/id_XMTI=.html', 'https://player.youku.com/embed/XMTI='],
  ['http://player.youku.com/player.php/sid/XMTI=/v.swf', 'https://player.youku.com/embed/XMTI='],
  ['https://youtube.com.evil.example/watch?v=abc123', undefined],
  ['/watch?v=abc123', undefined],
  ['https://', undefined],
])('%s', (address, player) => {
  expect(findVideo(address)?.player).toBe(player)
})
