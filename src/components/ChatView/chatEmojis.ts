/** Written one by one: the heart and the sun are two characters each. */
export const chatEmojis: readonly string[] =
  '😀 😁 😂 🤣 😊 😍 😘 🥰 😎 🤔 😭 😡 👍 👏 🙏 ❤️ 🔥 🎉 💯 ✨ 🌹 🍀 ☀️ 🌙'.split(' ')
