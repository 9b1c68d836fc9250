/*
 * Builds a made-up feed: a page of members and one post with attachments and comments. The post
 * takes its recipients and the authors of its comments from the member list by position, so a
 * change to that list's order changes the post too.
 */
import { FeedMemberListSchema, FeedPostSchema } from './feedRecords.ts'

/**
 * Hexadecimal, filled up with zeros to 32 characters: idOf(10) ends in "0a", idOf(20) in "14".
 */
const idOf = (number: number) => number.toString(16).padStart(32, '0')
const person = (type: string, firstName: string, lastName: string) => ({ type, firstName, lastName })

const MEMBERS = [
  person('STUDENT', 'Amara', 'Novak'),
  person('STUDENT', 'Ben', 'Castillo'),
  person('STUDENT', 'Chloe', 'Tanaka'),
  person('PARENT', 'Ilka', 'Novak'),
  person('PARENT', 'Rosa', 'Castillo'),
  { type: 'SECTION', displayName: 'Maths 5B' },
  { type: 'SECTION', displayName: 'Science 5' },
  { type: 'GROUP', displayName: 'Blue table' },
].map((member, index) => ({ ...member, id: idOf(index + 1), online: false, source: 'demo-school.example' }))

/**
 * The fields after the spread win over those that the schema yields.
 */
export const MockMemberList = {
  ...FeedMemberListSchema({ totalPages: 1, totalElements: 5, currentPageNumber: 0, firstPage: true, lastPage: true }),
  hasPreviousPage: false,
  hasNextPage: false,
  data: MEMBERS,
}

/**
 * Months count from 0 here, so the second 2 is March.
 */
const createdOn = Date.UTC(2026, 2, 2, 8, 20)

/**
 * slice(4) addresses it to a parent, two sections and a group. The deadline is three days of
 * 86_400_000 ms after createdOn.
 */
export const MockDataActivityFeedPost = FeedPostSchema({
  id: idOf(20),
  verb: 'post',
  createdOn,
  text: '<p>Here is today’s lesson on angles. Please bring your protractor tomorrow.</p>',
  author: { ...person('STAFF', 'Maya', 'Lindqvist'), id: idOf(10) },
  recipients: MEMBERS.slice(4),
  permissions: { commentingEnabled: true },
  attachments: {
    attachmentList: [
      { id: 'lesson', type: 'LESSON', title: 'Angles in a triangle' },
      { id: 'essay', type: 'ASSIGNMENT_TRACKER', title: 'Angles at home', dueAt: createdOn + 3 * 86_400_000 },
      { id: 'gone', type: 'LEARNINGACTIVITY', title: 'Sort the angles', deleted: true },
      { id: 'sheet', type: 'PDF', title: 'Worksheet.pdf' },
    ],
  },
  commentCount: 3,
  comments: {
    comments: [
      { id: 'asked', author: MEMBERS[0], createdOn, text: '<p>Is a set square all right too?</p>' },
      { id: 'withdrawn', author: MEMBERS[1], createdOn, text: '<p>I have lost mine.</p>', retracted: true },
    ],
  },
})
