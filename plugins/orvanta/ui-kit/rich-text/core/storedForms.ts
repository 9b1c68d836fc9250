/*
 * Holds one HTML string for each kind of content that the editors store, from an empty text to a
 * blank. The strings are exact, down to details that an HTML parser would overlook: the blank has
 * a space before the end of its opening tag, the prompt closes with a slash, and a wrapped
 * formula's font-size has no space after the colon. writeInline.ts builds these same spellings, so
 * the two have to change together. The class names come from the shared constants and follow them.
 */
import { AUDIO_CLASS, FORMULA_CLASS, PROMPT_CLASS } from '#foundation/richText/keptMarkup.ts'

/**
 * The less-than sign is escaped, as in any text: the formula itself reads x<1. The samples of a
 * plain and a wrapped formula both contain this span.
 */
const formula = `<span class="${FORMULA_CLASS}">x&lt;1</span>`

/**
 * What the editors store, a sample of each form. Other code reads these forms as strings, so whatever handles rich
 * text on its way has to keep them.
 */
export const STORED_FORMS = {
  empty: '',
  marks: '<p><strong>a</strong> <em>b</em> <ins>c</ins> <del>d</del> <code>e</code> f<sup>2</sup> g<sub>3</sub></p>',
  blocks: '<h1>Title</h1><p>one<br>two</p><p><br></p><blockquote>Quote</blockquote><pre><code>a  b</code></pre>',
  indent: '<p>\u00a0\u00a0\u00a0\u00a0Once upon \u00a0a time</p>',
  lists: '<ul><li>one<ol><li>inner</li></ol></li><li>two</li></ul>',
  listStyles:
    '<ol style="font-size: 24px; font-family: Verdana; padding: 0px 0px 0px 48px">' +
    '<li><span style="font-size: 24px; font-family: Verdana">one</span></li></ol>',
  blockStyles:
    '<p style="text-align: center; white-space: pre-wrap; line-height: 1.5; margin-top: 4px; margin-bottom: 8px">Hi</p>',
  inlineStyles:
    '<p><span style="font-size: 24px; font-family: &quot;Open Sans&quot;; color: #ff0000; ' +
    'background-color: rgb(255, 255, 0); margin-left: 40px">Hi</span></p>',
  link: '<p><a href="https://example.org/?a=1&amp;b=2" target="_blank" title="More" data-kind="web">more</a></p>',
  formula: `<p>If ${formula} holds</p>`,
  wrappedFormula: `<p><span>${formula}</span> <span style="font-size:18px">${formula}</span></p>`,
  pictureBlock: '<figure><img src="https://example.org/a.png"></figure>',
  soundBlock: '<figure><audio src="https://example.org/a.mp3" controls></audio></figure>',
  picture:
    '<p>See <img src="https://example.org/a.png" alt="Leaf" width="120" height="80" ' +
    'style="float: left; max-height: 250px; max-width: 600px" data-resource-id="7"></p>',
  sound: `<p>Hear <span class="${AUDIO_CLASS}"><audio controls><source src="https://example.org/a.mp3"></audio></span></p>`,
  table:
    '<table><tbody><tr><th>Animal</th><th>Legs</th></tr>' +
    '<tr><td colspan="2" style="text-align: center">none yet</td></tr></tbody></table>',
  prompt:
    `<p>Ice is <input class="${PROMPT_CLASS}" type="text" autocomplete="off" autocorrect="off" ` +
    'autocapitalize="off" spellcheck="false" readonly data-cloze="a1" /> water</p>',
  blank:
    `<p>Ice is <span contenteditable="false" class="${PROMPT_CLASS}" data-selected-text="cold &amp; hard" ` +
    'data-index="0" >cold &amp; hard</span> water</p>',
} as const
