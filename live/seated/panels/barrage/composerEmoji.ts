/** The emoji in the panel of a live's chat, in their order. */
export const COMPOSER_EMOJI = [
  '😀 😃 😄 😁 😆 😅 😂 🤣 😊 😇 🙂 🙃 😉 😌 😍 🥰 😘 😗 😙 😚 😋 😛 😝 😜',
  '🤪 🤨 🧐 🤓 😎 🤩 🥳 😏 😒 😞 😔 😟 😕 🙁 ☹️ 😣 😖 😫 😩 🥺 😢 😭 😤 😠',
  '😡 🤬 🤯 😳 🥵 🥶 😱 😨 😰 😥 😓 🤗 🤔 🫡 🤭 🤫 🤥 😶 😐 😑 😬 🙄 😯 😦',
  '😧 😮 😲 🥱 😴 🤤 😪 😵 🤐 🤢 🤮 🤧 👍 👎 👏 🙌 🙏 💪 🎉 🔥 💯 ❤️ 💔 ✨',
].flatMap((row) => row.split(' '));
