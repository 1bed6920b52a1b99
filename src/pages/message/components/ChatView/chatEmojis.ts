/** Written one by one: the heart and the sun are two characters each. */
export const CHAT_EMOJIS: readonly string[] =
  '😀 😁 😂 🤣 😊 😍 😘 🥰 😎 🤔 😭 😡 👍 👏 🙏 ❤️ 🔥 🎉 💯 ✨ 🌹 🍀 ☀️ 🌙'.split(' ')
