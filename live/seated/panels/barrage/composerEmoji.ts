/** The quick ones of a live, in the order of its panel. */
export const COMPOSER_EMOJI = [
  '😀 😃 😄 😁 😆 😅 😂 🤣 😊 😇 🙂 🙃 😉 😌 😍 🥰 😘 😗 😙 😚 😋 😛 😝 😜',
  '🤪 🤨 🧐 🤓 😎 🤩 🥳 😏 😒 😞 😔 😟 😕 🙁 ☹️ 😣 😖 😫 😩 🥺 😢 😭 😤 😠',
  '😡 🤬 🤯 😳 🥵 🥶 😱 😨 😰 😥 😓 🤗 🤔 🫡 🤭 🤫 🤥 😶 😐 😑 😬 🙄 😯 😦',
  '😧 😮 😲 🥱 😴 🤤 😪 😵 🤐 🤢 🤮 🤧 👍 👎 👏 🙌 🙏 💪 🎉 🔥 💯 ❤️ 💔 ✨',
].flatMap((row) => row.split(' '));
