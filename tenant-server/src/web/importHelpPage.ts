import { IMPORT_HELP_PATH } from '../../contract/imports.ts'
import { plainPage } from './plainPage.ts'

const ARTICLE = `
<h2>Presentations</h2>
<p>Each slide becomes a picture on a card of its own. You can write and put things on it, but you can’t edit the slide
itself. Animations, sounds, notes and hidden slides are left out. The school’s server needs LibreOffice for this.</p>
<h2>Flipcharts and notebook files</h2>
<p>The school’s flipchart converter makes a card from each page, with its texts, pictures, shapes and ink. A notebook file
is first kept as it is: select it and choose “Convert to lesson”.</p>
<h2>Questions in a table (CSV)</h2>
<p>Save the table as CSV in UTF-8, with commas or semicolons. Its first row names the columns, and each further row is a
question. For multiple choice, give the letters of the right answers:</p>
<pre>question,correct,A,B,C
Which is a mammal?,B,Shark,Whale,Trout
Which are even?,A C,2,3,4</pre>
<p>For short answers, numbers and math, further columns hold further answers that count as right:</p>
<pre>question,answer
The capital of Italy?,Rome,Roma</pre>
<h2>Questions in QTI</h2>
<p>Of a QTI 2 package (.zip), the choice, text-entry and extended-text items are kept, with their pictures and their
right answers. Other items are left out and named.</p>
<h2>When an import fails</h2>
<p>The message says why. A presentation or flipchart then lies in your folder as it is. The administrator of your school
can tell you which converters its server has.</p>`

/** Where the links in the messages of imports lead. */
export function importHelpPage(path: string): string | undefined {
  return path === IMPORT_HELP_PATH ? plainPage('What imports keep', ARTICLE) : undefined
}
