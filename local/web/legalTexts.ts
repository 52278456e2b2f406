interface Section {
  heading: string;
  text: string;
}

export interface LegalPage {
  title: string;
  sections: Section[];
}

type Language = 'en' | 'zh';
export type LegalPath = 'terms' | 'privacy' | 'rules' | 'report-process' | 'account-deletion';

const section = (heading: string, text: string): Section => ({ heading, text });

export const legalPages: Record<LegalPath, Record<Language, LegalPage>> = {
  terms: {
    en: {
      title: 'Terms of Service',
      sections: [
        section(
          'What Vorna is',
          'Vorna lets you chat with people and groups, share posts, watch live rooms, call each other, and manage a crypto wallet of your own. These terms say what you can expect of us and what we expect of you.',
        ),
        section(
          'Your account',
          'You need to be at least 16 years old. Keep your password and your wallets to yourself: whoever holds them acts in your name. You can leave at any time by deleting your account in the settings.',
        ),
        section(
          'What you share',
          'What you write and upload stays yours. You let us store it and show it to the people you send it to. You may only share what you have the right to share.',
        ),
        section(
          'Wallets and transfers',
          'Your wallet belongs to you, not to us. A transfer that the network has confirmed can not be undone, by you or by us. Check the address and the amount before you sign.',
        ),
        section(
          'What is not allowed',
          'No harassment, no fraud, no sexual content involving minors, no calls to violence, no spam. The community rules say more. We may hide content, limit or close accounts that break them, and we tell you why.',
        ),
        section(
          'Availability',
          'We work to keep Vorna running, but we can not promise that it is always there or free of errors. We answer for damage that we cause on purpose or by gross negligence, and wherever the law says so.',
        ),
        section(
          'Changes',
          'When these terms change in a way that matters to you, we tell you in the app before the change takes effect.',
        ),
      ],
    },
    zh: {
      title: '用户协议',
      sections: [
        section(
          '关于 Vorna',
          '你可以在 Vorna 上与好友和群组聊天、发布动态、观看直播、通话，并管理属于你自己的加密钱包。本协议说明双方的权利与义务。',
        ),
        section(
          '你的账号',
          '你需要年满 16 周岁。请妥善保管密码和钱包，任何持有它们的人都可以以你的名义操作。你可以随时在设置中注销账号。',
        ),
        section(
          '你分享的内容',
          '你发布和上传的内容归你所有。你授权我们存储这些内容，并展示给你选择的对象。请只分享你有权分享的内容。',
        ),
        section(
          '钱包与转账',
          '钱包属于你本人。经区块链网络确认的转账无法撤销，签名前请核对地址和金额。',
        ),
        section(
          '禁止行为',
          '禁止骚扰、欺诈、涉及未成年人的色情内容、煽动暴力和垃圾信息。详情见社区规范。对违规内容和账号，我们会采取隐藏、限制或封禁措施，并告知原因。',
        ),
        section(
          '服务可用性',
          '我们会尽力保持服务稳定，但无法保证永不中断或毫无差错。因故意或重大过失造成的损失，以及法律规定的情形，由我们承担责任。',
        ),
        section('协议变更', '如有重要变更，我们会在生效前于应用内通知你。'),
      ],
    },
  },
  privacy: {
    en: {
      title: 'Privacy Policy',
      sections: [
        section(
          'What we keep',
          'Your name, e-mail address and profile; your messages and files, so that they reach the people you write to; your friends, groups and settings; the addresses of wallets that you bind, never their keys.',
        ),
        section(
          'What stays on your phone',
          'Imported wallet keys are encrypted and never leave your device. Drafts and cached media stay there too, and go when you sign out or clear the storage.',
        ),
        section(
          'What we use it for',
          'To deliver your messages, to show you what is new, to keep accounts safe, and to review reports. We do not sell your data and show no advertising based on it.',
        ),
        section(
          'Who else sees it',
          'The people you share with. Public blockchains, where transfers are visible to everybody. Authorities, when the law obliges us.',
        ),
        section(
          'Your choices',
          'You decide who may message you, add you and invite you to groups. You can see, correct and delete your data in the settings, or write to us.',
        ),
        section(
          'How long',
          'For as long as your account exists. After its deletion we remove your profile at once and your files within 30 days; messages stay with the people who received them.',
        ),
      ],
    },
    zh: {
      title: '隐私政策',
      sections: [
        section(
          '我们保存什么',
          '你的昵称、邮箱和资料；为送达对方而保存的消息和文件；好友、群组和设置；你绑定的钱包地址，但绝不保存密钥。',
        ),
        section(
          '只留在手机上的内容',
          '导入的钱包密钥经过加密，不会离开你的设备。草稿和缓存的媒体也只存于本机，退出登录或清理存储后即被删除。',
        ),
        section(
          '用途',
          '用于送达消息、提醒新动态、保障账号安全和处理举报。我们不出售你的数据，也不据此投放广告。',
        ),
        section(
          '谁能看到',
          '你选择分享的对象；区块链上的转账对所有人公开；在法律要求时提供给主管机关。',
        ),
        section(
          '你的选择',
          '你可以决定谁能给你发消息、加你为好友或邀请你进群，也可以在设置中查看、更正和删除数据，或直接联系我们。',
        ),
        section(
          '保存期限',
          '账号存续期间。注销后，资料立即删除，文件在 30 天内删除；已送达的消息保留在接收者处。',
        ),
      ],
    },
  },
  rules: {
    en: {
      title: 'Community Rules',
      sections: [
        section(
          'Be a person others like to meet',
          'Disagree with ideas, not with people. No insults, threats or harassment, in public or in private.',
        ),
        section(
          'Keep everybody safe',
          'No sexual content involving minors, ever. No calls to violence or self-harm. No weapons, drugs or gambling.',
        ),
        section(
          'Be honest',
          'No fake identities, no fake tokens or airdrops, no phishing links, no promises of sure profit.',
        ),
        section(
          'Respect what belongs to others',
          'No private data of other people, no copied work without permission.',
        ),
        section(
          'What happens otherwise',
          'First a warning, then content is hidden or an account is muted, and at the end it is closed. You can appeal every decision once.',
        ),
      ],
    },
    zh: {
      title: '社区规范',
      sections: [
        section(
          '友善相处',
          '可以不同意观点，请不要攻击他人。无论公开还是私下，都禁止辱骂、威胁和骚扰。',
        ),
        section(
          '守护安全',
          '严禁任何涉及未成年人的色情内容。禁止煽动暴力或自残，禁止武器、毒品和赌博。',
        ),
        section('诚实守信', '禁止冒充他人、虚假代币或空投、钓鱼链接以及稳赚不赔的承诺。'),
        section('尊重他人权益', '不泄露他人隐私，不擅自使用他人作品。'),
        section('违规处理', '先警告，再隐藏内容或禁言，直至封禁账号。每项处罚均可申诉一次。'),
      ],
    },
  },
  'report-process': {
    en: {
      title: 'How reports are handled',
      sections: [
        section(
          'You report',
          'Choose a reason, add messages or pictures if they help, and send. The other side does not learn who reported.',
        ),
        section(
          'People review',
          'A trained team looks at every report, urgent ones first, usually within 48 hours.',
        ),
        section(
          'You hear back',
          'The result comes to your messages. If a rule was broken, the person affected is told which one, and may appeal once.',
        ),
      ],
    },
    zh: {
      title: '举报处理流程',
      sections: [
        section('提交举报', '选择原因，可附上聊天记录或图片。对方不会知道是谁举报的。'),
        section('人工审核', '专业团队会查看每一条举报，紧急情况优先，通常在 48 小时内完成。'),
        section(
          '反馈结果',
          '处理结果会发送到你的消息中。如确有违规，当事人会被告知原因，并可申诉一次。',
        ),
      ],
    },
  },
  'account-deletion': {
    en: {
      title: 'Deleting your account',
      sections: [
        section(
          'How',
          'In the app, open Me, then Settings, then Account, and choose to delete the account.',
        ),
        section(
          'What is removed',
          'Your profile, e-mail address, public id, picture and sign-ins at once; your files within 30 days.',
        ),
        section(
          'What remains',
          'Messages that others have received, without your name. Transfers on public blockchains, which nobody can remove.',
        ),
        section(
          'Your wallets',
          'Move out what they hold and save your keys first: we can not restore them.',
        ),
      ],
    },
    zh: {
      title: '注销账号',
      sections: [
        section('如何操作', '在应用中依次打开“我”“设置”“账号”，选择注销账号。'),
        section('会删除什么', '资料、邮箱、Vorna ID、头像和登录状态立即删除，文件在 30 天内删除。'),
        section(
          '会保留什么',
          '他人已收到的消息（不再显示你的名字），以及区块链上无法删除的转账记录。',
        ),
        section('关于钱包', '请先转出资产并备份密钥，我们无法帮你恢复。'),
      ],
    },
  },
};
