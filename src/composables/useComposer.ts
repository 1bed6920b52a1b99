import { computed, onBeforeUnmount, reactive, ref, toRaw } from 'vue'
import {
  getArticle,
  getDraftDataArticle,
  preArticleCreate,
  pubArticle,
  updateArticle,
  type ArticleDraft,
} from '@/api/article'
import { handleSessionExpired } from '@/api/expiredLogin'
import { mayBeDone, reasonText, toastFailure, toastReason } from '@/api/reasonText'
import { createSending } from '@/hooks/createSending'
import { emitAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import { replacePage, usePage } from '@/platform/page'
import { getAccessToken } from '@/stores/session'
import { copyOf } from '@/utils/changedFields'
import { articleOrigin, memberRole } from '@/utils/codes'
import { createOnce } from '@/utils/createOnce'
import { fileAddress, isVideoFile } from '@/utils/fileAddress'
import { mentionedUser } from '@/utils/mentions'
import { ownSociety } from '@/utils/ownSociety'
import { isVideoPost, picturesOf } from '@/utils/postMedia'
import type { Id } from '@/utils/sameId'
import { findDrafts, findPublished, isSamePost, type LostPublication } from './lostPublication'
import { useKeptWriting } from './useKeptWriting'

type Mode = 'text' | 'image' | 'video'

export interface ComposerQuery {
  /** "text", "image" or "video". */
  type?: string
  draftId?: string
  /** A published post to edit. */
  ArticleId?: string
}

/** What differs between the places that posts are written for. */
export interface ComposerSettings {
  /** Where the post belongs, and what its author is there. */
  origin: Pick<ArticleDraft, 'originType' | 'originId' | 'originRole'> &
    Partial<Pick<ArticleDraft, 'type' | 'ipAddress'>>
  /** Said when a part is missing, or there are too many tags. */
  texts: Record<'title' | 'content' | 'picture' | 'tags', string>
  /** Said when it could not be published and the server gave no reason. */
  notPublished?: string
  /** Offers to choose who sees the post, and a giveaway to announce. */
  forFeed?: boolean
  /** The published post takes the composer's place; otherwise the composer only closes. */
  opensPost?: boolean
}

/** A post that somebody was writing when the login ended or the app was closed. */
export interface UnfinishedPost {
  article: ReturnType<typeof newArticle>
  mode: Mode
  lost?: LostPublication
  /** A new draft that was saved without an answer. */
  lostDraft?: ReturnType<typeof newDrafts>['lost']
  publishedId?: Id
  /** A new post that was sent as it is, and may be out. */
  mayBeOut: boolean
  /** Its composer was closed while it was sent: whoever finds it in the next one may write another post instead. */
  isLeft: boolean
}

/** The post being written: its record, and the ways it is loaded, saved and published. */
export function useComposer(
  { type, draftId, ArticleId }: ComposerQuery,
  { origin, texts, notPublished, opensPost }: ComposerSettings,
) {
  const article = reactive(newArticle(origin))
  const mode = ref<Mode>(type === 'image' || type === 'video' ? type : 'text')
  /** Empty: there is no such record, or it is not this user's. */
  const state = ref<'loading' | 'ready' | 'failed' | 'empty'>('ready')
  const reason = ref('')
  const isEdit = Boolean(ArticleId)
  /** What is typed while the record is on its way would miss it, and once it is taken the page is on its way out. */
  const progress = ref<'writing' | 'sending' | 'done'>('writing')
  const isUnsaved = computed(
    () => progress.value !== 'done' && Boolean(article.title || article.content || article.files.length),
  )

  /** The opened record as it came. Left like that it isn't kept: going on with it would undo what is newer. */
  let opened = ''
  const isChanged = () => JSON.stringify(article) !== opened

  let lost: LostPublication | undefined
  let publishedId: Id | undefined
  const newDraft = newDrafts()
  let isLeft = false
  const isChangedSince = ({ sent }: LostPublication) => JSON.stringify(record()) !== JSON.stringify(sent)

  const unfinished = (): UnfinishedPost => ({
    article,
    mode: mode.value,
    lost,
    lostDraft: newDraft.lost,
    publishedId,
    mayBeOut: !isEdit && lost !== undefined && !isChangedSince(lost),
    isLeft,
  })
  const { takeBack, putAside } = useKeptWriting(
    usePage().address,
    () => (isUnsaved.value && isChanged() ? unfinished() : undefined),
    () => (progress.value = 'done'),
    // The tabs of a browser share its storage, and it asks before it closes one.
    { lasts: __PHONE__ },
  )

  const sending = createSending()
  onBeforeUnmount(() => void (isLeft = true))

  // Nobody writes a post only to learn at its end that they must sign in.
  if (!getAccessToken()) handleSessionExpired()

  /** Nothing can be typed before the opened record is here, so its arrival replaces nothing. */
  async function load() {
    const kept = takeBack()
    if (!kept && !draftId && !ArticleId) return
    state.value = 'loading'
    try {
      const writing = await kept
      if (writing) {
        Object.assign(article, writing.article)
        mode.value = writing.mode
        ;({ lost, lostDraft: newDraft.lost, publishedId, isLeft } = writing)
      } else await loadRecord()
      state.value = 'ready'
    } catch (error) {
      reason.value = reasonText(error)
      state.value = typeof error === 'string' && reason.value ? 'empty' : 'failed'
    }
  }

  async function loadRecord() {
    if (!draftId && !ArticleId) return
    const { data } = ArticleId
      ? await getArticle({ id: ArticleId, originType: article.originType })
      : await getDraftDataArticle(draftId!)
    if (!data) throw '内容不存在'
    Object.assign(article, data, {
      atUsers: data.atUsers ?? [],
      tags: data.tags ?? [],
      files: (data.files ?? []).map(fileAddress),
    })
    opened = JSON.stringify(article)
    if (type !== 'video') mode.value = modeOf(article.files)
  }

  const record = (): ArticleDraft => ({
    ...toRaw(article),
    tagIds: article.tags.map((tag) => tag.id),
    atUserIds: article.atUsers.map(mentionedUser),
  })

  /** A post for a society is one for the author's own. A draft that was begun without knowing it takes it, too. */
  async function findSociety() {
    if (article.originType !== articleOrigin.society || article.originId) return
    const { id, userRole } = await ownSociety()
    Object.assign(article, { originId: id ?? 0, originRole: userRole ?? memberRole.member })
  }

  /** What its cards show of a post that was there before. */
  function card() {
    const { id = publishedId, title, content } = article
    return id ? { id, title, content, coverImgUrl: fileAddress(picturesOf(article)[0]) } : undefined
  }

  /** What may be out, or among the drafts, must not be overwritten by another post. */
  function forgetOther() {
    const sent = (lost ?? newDraft.lost)?.sent
    if (isLeft && !article.id && sent && !isSamePost(sent, record())) lost = newDraft.lost = publishedId = undefined
    isLeft = false
  }

  async function send<Result>(call: () => Promise<Result>, failure?: string) {
    progress.value = 'sending'
    forgetOther()
    try {
      const answer = await sending.run(() => findSociety().then(call))
      progress.value = 'done'
      emitAppEvent('article-saved', card())
      return answer
    } catch (error) {
      progress.value = 'writing'
      // Whoever has left relies on it: it is there again when they write the next one.
      if (isLeft) putAside()
      if (failure) toastFailure(error, failure)
      else toastReason(error)
      throw error
    }
  }

  /** One request at a time, and none after the one that succeeded. */
  function refuseSecond(text: string) {
    if (progress.value === 'sending') refuse(text)
    if (progress.value === 'done') throw new Error('Already taken')
  }

  /** Keeps the post as a draft; rejects when that failed. */
  async function save() {
    refuseSecond('保存中，请勿重复操作')
    if (state.value !== 'ready') refuse(notLoaded())
    toast(await send(saveOrTell))
  }

  /** The post that an earlier try has published, though no answer came. */
  async function findLost() {
    if (lost) publishedId = await findPublished(lost, publishedId)
    if (!publishedId) lost = undefined
    return publishedId
  }

  /** What is out is no draft any more; only what was written since becomes one. Answers what to say. */
  async function saveOrTell() {
    const draft = record()
    if (await findLost()) {
      if (isChangedSince(lost!)) await saveDraft({ ...draft, id: undefined })
      return '动态已经发布'
    }
    await saveDraft(draft)
    return '保存成功'
  }

  async function saveDraft(draft: ArticleDraft) {
    const id = draft.id ?? (await newDraft.earlier(draft))?.made.id
    if (id) return sending.send(() => updateArticle({ ...draft, id }))
    newDraft.know((await sending.send(() => newDraft.send(draft, preArticleCreate))).data)
  }

  /** What an earlier try has published isn't published twice: it takes what changed since. */
  async function publishOnce() {
    const known = article.id ?? (await findLost())
    // What was saved before is published itself, so that no copy stays behind.
    if (!known) {
      article.id = (await newDraft.earlier(record()))?.made.id
      newDraft.lost = undefined
    }
    const draft = record()
    const id = draft.id ?? known
    const lostBefore = lost
    // Already now: the app may be closed before the answer. What is known to be out stays the measure of what has changed.
    lost ??= { sent: copyOf(draft), since: Date.now() }
    try {
      const answer = await sending.send(() => pubArticle({ ...draft, id }))
      newDraft.know(answer.data)
      return answer
    } catch (reason) {
      if (!mayBeDone(reason)) lost = lostBefore
      throw reason
    }
  }

  /** Publishes the post and resolves with its id; rejects when something is missing or the call failed. */
  async function publish() {
    refuseSecond('发布中，请勿重复操作')
    const missing = missingPart()
    if (missing) refuse(missing)
    const { data } = await send(publishOnce, notPublished)
    if (opensPost) toast('发布成功')
    return data ?? article.id
  }

  function missingPart() {
    if (state.value !== 'ready') return notLoaded()
    if (!article.title) return texts.title
    if (!article.content) return texts.content
    if (mode.value === 'image' && !article.files.length) return texts.picture
  }

  const notLoaded = () => (state.value === 'loading' ? '加载中...' : '加载失败')

  /** The page of the published post takes the composer's place. The video may have been taken out of it. */
  const showPost = (id?: Id) =>
    isVideoPost(article)
      ? replacePage('/pages/article/video', { id, originType: article.originType })
      : replacePage('/pages/article/article', {
          id,
          originType: article.originType,
          userRole: article.originRole,
        })

  void load()

  return { article, mode, state, reason, progress, sending, isEdit, isUnsaved, load, save, publish, showPost }
}

const newDrafts = () => createOnce('article', findDrafts)

const modeOf = ([first]: string[]): Mode => (isVideoFile(first) ? 'video' : first ? 'image' : 'text')

function refuse(text: string): never {
  toast(text)
  throw new Error(text)
}

function newArticle(origin: ComposerSettings['origin']): ArticleDraft & { files: string[] } {
  return {
    title: '',
    content: '',
    files: [],
    coverImgUrl: '',
    visibleConfig: 0,
    location: '',
    tags: [],
    tagIds: [],
    noCopy: 1,
    noDownload: 1,
    noPrintScreen: 1,
    isOriginal: 1,
    interactConfig: 0,
    status: 0,
    scheduled: 0,
    scheduledPut: '',
    ipAddress: null,
    type: 0,
    atUsers: [],
    atUserIds: [],
    ...origin,
  }
}
