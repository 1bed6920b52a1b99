import type { ChatFriend } from '@/api/chatFriend'

/**
 * What the comment editor holds: text with line breaks, and mentions as links whose text the user can spoil like any
 * other. The editor's element itself is the state; nothing here draws or sends.
 */
export interface Mention {
  id: string
  name: string
}

/** Older servers name a friend's fields otherwise. */
type AnyFriend = ChatFriend & Partial<Record<'userId' | 'operateUserId' | 'userName' | 'nickName' | 'nickname', string>>

export function mentionOf(friend: AnyFriend): Mention | undefined {
  const id = friend.friendId ?? friend.userId ?? friend.id ?? friend.operateUserId
  const name = friend.remarkName || friend.userName || friend.nickName || friend.nickname || '用户'
  return id ? { id: String(id), name: String(name) } : undefined
}

function mentionLink({ id, name }: Mention) {
  const link = document.createElement('a')
  link.setAttribute('href', id)
  link.dataset.type = 'mention'
  link.dataset.userId = id
  link.setAttribute('style', 'color:#2979ff;text-decoration:none;')
  link.textContent = `@${name}`
  return link
}

export function appendMention(editor: HTMLElement, mention: Mention) {
  const link = mentionLink(mention)
  link.dataset.name = mention.name
  appendText(editor, link, '\u00a0')
}

export function appendText(editor: HTMLElement, ...pieces: (string | Node)[]) {
  dropPlaceholder(editor)
  editor.append(...pieces)
}

/** Browsers end an empty last line with a second line break, so that the cursor can stand on it. */
function dropPlaceholder(editor: HTMLElement) {
  editor.normalize()
  const last = editor.lastChild
  if (last instanceof Text) last.data = last.data.replace(/\n$/, '')
  else if (last?.nodeName === 'BR') last.remove()
}

/** Takes spoiled mentions out whole. What was typed at the rim of one stands beside it again. */
export function tidyMentions(editor: HTMLElement) {
  for (const link of editor.querySelectorAll('a')) {
    const name = `@${link.dataset.name}`
    const text = link.textContent ?? ''
    if (text === name) continue
    const at = text.indexOf(name)
    if (at < 0) removeMention(link)
    else {
      link.textContent = name
      moveOut(text.slice(0, at), (words) => link.before(words))
      moveOut(text.slice(at + name.length), (words) => link.after(words))
    }
  }
}

/** Without those that nothing in the editor mentions any more. */
export function standingMentions(editor: HTMLElement, picked: readonly Mention[]) {
  const { atUserIds } = readComment(editor, picked)
  return picked.filter(({ id }) => atUserIds.includes(id))
}

function removeMention(link: Element) {
  const next = link.nextSibling
  if (next instanceof Text) next.data = next.data.trimStart()
  link.remove()
}

/** The cursor follows the words: the user is still typing them. */
function moveOut(text: string, place: (words: Text) => void) {
  if (!text) return
  const words = document.createTextNode(text)
  place(words)
  getSelection()?.collapse(words, text.length)
}

/** The emoji panel's delete key: one mention or one character from the end. */
export function deleteBackwards(editor: HTMLElement) {
  dropPlaceholder(editor)
  const last = editor.lastChild
  const before = last?.previousSibling
  if (last instanceof Text && !(isLink(before) && !last.data.trim())) {
    last.data = [...last.data].slice(0, -1).join('')
    return
  }
  if (last instanceof Text) before!.remove()
  last?.remove()
}

const isLink = (node: Node | null | undefined) => node?.nodeName === 'A'

/** The comment as it is sent, with the ids of those it mentions: by a link, or by "@" and the name of somebody picked. */
export function readComment(editor: HTMLElement, picked: readonly Mention[]) {
  const comment = document.createElement('p')
  const mentioned = new Set<string>()
  const addMention = (mention: Mention) => {
    comment.append(mentionLink(mention))
    mentioned.add(mention.id)
  }

  const copy = editor.cloneNode(true) as HTMLElement
  for (const lineBreak of copy.querySelectorAll('br')) lineBreak.replaceWith('\n')
  copy.normalize()
  for (const node of copy.childNodes) {
    if (isLink(node)) {
      const { userId = '', name = '' } = (node as HTMLElement).dataset
      addMention({ id: userId, name })
      continue
    }
    for (const piece of findMentions((node.textContent ?? '').replace(/\u00a0/g, ' '), picked)) {
      if (typeof piece === 'string') appendLines(comment, piece)
      else addMention(piece)
    }
  }
  trimEnds(comment)
  return {
    content: comment.outerHTML,
    atUserIds: picked.filter(({ id }) => mentioned.has(id)).map(({ id }) => id),
  }
}

/** Longest names first: "@小明明" is not "@小明". */
function findMentions(text: string, picked: readonly Mention[]) {
  const names = [...picked].sort((a, b) => b.name.length - a.name.length)
  const pieces: (string | Mention)[] = []
  let start = 0
  for (let at = text.indexOf('@'); at >= 0; at = text.indexOf('@', at + 1)) {
    const mention = names.find(({ name }) => text.startsWith(name, at + 1))
    if (!mention) continue
    pieces.push(text.slice(start, at), mention)
    start = at + 1 + mention.name.length
    at = start - 1
  }
  return [...pieces, text.slice(start)]
}

function appendLines(comment: HTMLElement, text: string) {
  for (const [index, line] of text.split('\n').entries()) {
    if (index) comment.append(document.createElement('br'))
    if (line) comment.append(line)
  }
}

function trimEnds(comment: HTMLElement) {
  const isBlank = (node: ChildNode | null) => node?.nodeName === 'BR' || (node instanceof Text && !node.data.trim())
  while (isBlank(comment.firstChild)) comment.firstChild!.remove()
  while (isBlank(comment.lastChild)) comment.lastChild!.remove()
}
