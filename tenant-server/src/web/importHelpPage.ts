/*
 * Builds the help page on imports from translated, escaped texts and fixed example tables. Any
 * path but `IMPORT_HELP_PATH` gives undefined.
 */
import server from '#strings/en-US/server.json'
import { IMPORT_HELP_PATH } from '../../contract/imports.ts'
import { htmlWords, plainPage } from './plainPage.ts'

/** Where the links in the messages of imports lead. The examples are files, whose headings are English everywhere. */
export async function importHelpPage(path: string, language?: string): Promise<string | undefined> {
  if (path !== IMPORT_HELP_PATH) return undefined
  const words = await htmlWords(language, server.importHelp)
  // In the first table `A C` marks two correct answers: the columns A, B and C hold 2, 3 and 4, so
  // 2 and 4 are right.
  const article = `
<h2>${words.slidesTitle}</h2>
<p>${words.slides}</p>
<h2>${words.flipchartsTitle}</h2>
<p>${words.flipcharts}</p>
<h2>${words.tableTitle}</h2>
<p>${words.table}</p>
<pre lang="en" dir="ltr">question,correct,A,B,C
Which is a mammal?,B,Shark,Whale,Trout
Which are even?,A C,2,3,4</pre>
<p>${words.tableAnswers}</p>
<pre lang="en" dir="ltr">question,answer
The capital of Italy?,Rome,Roma</pre>
<h2>${words.qtiTitle}</h2>
<p>${words.qti}</p>
<h2>${words.failureTitle}</h2>
<p>${words.failure}</p>`
  return plainPage(words.title, article, language)
}
