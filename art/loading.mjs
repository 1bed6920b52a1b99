/*
 * Draws single frames of two looping animations from a time alone, keeping nothing between calls.
 * Both end as they began, so make.mjs samples from 0 up to just before 1 and no frame is doubled.
 */
import { withMascot } from './mascot.mjs'

const turn = Math.PI * 2
const svg = (width, height, inner) =>
  withMascot(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${inner}</svg>`)

/** The mascot hops twice while the star flies from ear to ear and back. `t` runs from 0 to 1. */
export function hopping(t) {
  const hop = Math.abs(Math.sin(turn * t))
  // On the ground the head is pressed to 0.84 of its height and widened to match; from a hop of
  // about 0.31 it has its full shape.
  const squash = 1 - 0.16 * Math.max(0, 1 - hop * 3.2)
  const side = -Math.cos(turn * t)
  // The point 64 110 of the head is moved to the origin first, so it tilts and squashes around its
  // base.
  const head = `<g transform="translate(128 ${121 - hop * 17}) rotate(${side * 5}) scale(${0.78 / Math.sqrt(squash)} ${0.78 * squash}) translate(-64 -110)">
    <use href="#head"/><use href="#eyes-${hop > 0.55 ? 'happy' : 'open'}"/><use href="#mouth-${hop > 0.55 ? 'open' : 'smile'}"/></g>`
  const star = `<g transform="translate(${128 + side * 74} ${82 - hop * 58}) rotate(${side * 144}) scale(1.05) translate(-64 -19)"><use href="#star"/></g>`
  const shadow = `<ellipse cx="128" cy="125" rx="${40 - hop * 12}" ry="4" fill="#cfdcf5"/>`
  return svg(256, 132, shadow + head + star)
}

/** The mascot watches a star that circles around it. */
export function circling(t) {
  const angle = turn * t
  const x = 64 + Math.sin(angle) * 50
  const y = 66 - Math.cos(angle) * 50
  const star = `<g transform="translate(${x} ${y}) rotate(${t * 360}) scale(.72) translate(-64 -19)"><use href="#star"/></g>`
  // Eyes and mouth shift 3 units towards the star.
  const look = `translate(${Math.sin(angle) * 3} ${-Math.cos(angle) * 3})`
  return svg(
    128,
    128,
    `<g transform="translate(22 20) scale(.66)"><use href="#head"/><g transform="${look}"><use href="#eyes-open"/><use href="#mouth-smile"/></g></g>${star}`,
  )
}
