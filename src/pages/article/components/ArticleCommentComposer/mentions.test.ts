// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import {
  appendMention,
  appendText,
  deleteBackwards,
  readComment,
  standingMentions,
  tidyMentions,
  type Mention,
} from './mentions'

const ming: Mention = { id: '11', name: '小明' }
const mingming: Mention = { id: '12', name: '小明明' }
const angle: Mention = { id: '13', name: '<b>&' }
const family: Mention = { id: '14', name: '👨‍👩‍👧' }

let editor: HTMLElement
// The element is the whole state, so a new one keeps the tests apart. The helpers below read the
// variable when called and get the current one.
beforeEach(() => {
  editor = document.createElement('div')
})

const link = (mention: Mention) => [...editor.querySelectorAll('a')].find((a) => a.dataset.userId === mention.id)!
/**
 * Shortens each link to "[id text]". The pattern wants the same id in href and data-user-id; a
 * link where they differ stays raw and fails the comparison.
 */
const send = (...picked: Mention[]) => {
  const { content, atUserIds } = readComment(editor, picked)
  return { atUserIds, content: content.replace(/<a href="(\d+)"[^>]*data-user-id="\1"[^>]*>(.*?)<\/a>/g, '[$1 $2]') }
}

test('a spoiled mention goes whole, and nothing else goes with it', () => {
  editor.append('你好 ')
  appendMention(editor, ming)
  editor.append('中间的话 ')
  appendMention(editor, mingming)
  editor.append('再见')
  link(ming).textContent = '@小'
  tidyMentions(editor)
  expect(send(ming, mingming)).toEqual({ atUserIds: ['12'], content: '<p>你好 中间的话 [12 @小明明] 再见</p>' })
})

test('who is taken out is forgotten, unless their name stands elsewhere', () => {
  appendMention(editor, ming)
  appendMention(editor, mingming)
  link(ming).remove()
  expect(standingMentions(editor, [ming, mingming])).toEqual([mingming])
  // Typed text counts like a link as long as the name belongs to somebody picked.
  editor.append('@小明')
  expect(standingMentions(editor, [ming, mingming])).toEqual([ming, mingming])
})

test('words typed at the rim of a mention are kept beside it', () => {
  appendMention(editor, ming)
  // The name starts at index 1: "问" moves before the link and "在吗" behind it.
  link(ming).textContent = '问@小明在吗'
  tidyMentions(editor)
  // The last space is the one appendMention added. It shares a text with "在吗", and trimEnds takes
  // only nodes that are blank throughout.
  expect(send(ming)).toEqual({ atUserIds: ['11'], content: '<p>问[11 @小明]在吗 </p>' })
})

test.each([
  ['a longer name is not the shorter one', '@小明明 @小明', '[12 @小明明] [11 @小明]', ['11', '12']],
  ['a name in angle brackets stays text', 'a@b.c <i> @<b>&', 'a@b.c &lt;i&gt; [13 @&lt;b&gt;&amp;]', ['13']],
  ['a name of joined emoji is found', '@👨‍👩‍👧!', '[14 @👨‍👩‍👧]!', ['14']],
  ['line breaks stay', '\n一\n\n二\n', '一<br><br>二', []],
])('plain text: %s', (_, text, content, atUserIds) => {
  editor.append(text)
  expect(send(ming, mingming, angle, family)).toEqual({ content: `<p>${content}</p>`, atUserIds })
})

test('what follows an empty last line stands on it', () => {
  // The second line break is only the browser's placeholder; appendText drops it, and the emoji
  // lands on line two.
  editor.append('一\n\n')
  appendText(editor, '😀')
  expect(send().content).toBe('<p>一<br>😀</p>')
})

test('the delete key takes one mention or one character, and leaves lines and other mentions alone', () => {
  appendMention(editor, ming)
  editor.append('一\n二😀')
  appendMention(editor, mingming)
  // The first press takes the last link with its blank, the second the whole emoji, which is two
  // UTF-16 units, the third "二".
  const contents = Array.from({ length: 3 }, () => {
    deleteBackwards(editor)
    return send(ming, mingming).content
  })
  // After the third press the editor still ends in a line break; only the comment read from it is
  // trimmed.
  expect(contents).toEqual(['<p>[11 @小明] 一<br>二😀</p>', '<p>[11 @小明] 一<br>二</p>', '<p>[11 @小明] 一</p>'])
})
