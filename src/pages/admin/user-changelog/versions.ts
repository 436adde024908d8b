interface Version {
  version: string;
  entries: Entry[];
}

interface Entry {
  text: string;
  /** The server needs an update of its own for it. */
  api?: true;
  /** Concerns the handhelds alone, which all run Android. */
  android?: true;
}

/** What each version brought, newest first. */
export const VERSIONS: Version[] = [
  {
    version: '2.5.37',
    entries: [{ text: '离线队列显示正在发送的工单数量' }, { text: '被服务器拒绝的离线记录会保留并说明原因' }],
  },
  {
    version: '2.5.36',
    entries: [{ text: '扫描界面可打开手电筒' }, { text: '内置扫描头支持 iData T1 手持终端', android: true }],
  },
  { version: '2.5.35', entries: [{ text: '管理员可在手机上更换员工照片', api: true }] },
  { version: '2.5.34', entries: [{ text: '管理员可解锁账号并重置密码', api: true }, { text: '员工列表支持搜索' }] },
  { version: '2.5.33', entries: [{ text: '通知列表按时间排列，点击即可打开对应记录' }] },
  { version: '2.5.32', entries: [{ text: '工单任务可用蓝牙测量仪直接录入数值' }] },
  { version: '2.5.31', entries: [{ text: '任务支持读取 RFID 标签' }, { text: '任务支持读取 NFC 标签' }] },
  { version: '2.5.30', entries: [{ text: '扫描设备二维码即可查看该设备的任务', api: true }] },
  { version: '2.5.28', entries: [{ text: '工单可上传视频' }, { text: '视频上传前自动压缩' }] },
  { version: '2.5.27', entries: [{ text: '工单可上传录音' }] },
  {
    version: '2.5.26',
    entries: [
      { text: '备件列表显示图片', api: true },
      { text: '可为备件拍摄新照片', api: true },
    ],
  },
  { version: '2.5.25', entries: [{ text: '新增备件模板：创建、查看和编辑', api: true }] },
  {
    version: '2.5.24',
    entries: [
      { text: '新增设备报警信息库', api: true },
      { text: '创建工单时可选择报警信息', api: true },
    ],
  },
  { version: '2.5.22', entries: [{ text: '工单列表可按类型、优先级、专业和状态筛选' }] },
  { version: '2.5.21', entries: [{ text: '筛选条件在下次打开列表时保留' }] },
  { version: '2.5.20', entries: [{ text: '可在地图上查看位置' }, { text: '可拍照后放大查看图片' }] },
  { version: '2.5.18', entries: [{ text: '工单确认时可手写签名', api: true }] },
  { version: '2.5.17', entries: [{ text: '工单可由多名员工分别填写工时', api: true }] },
  { version: '2.5.16', entries: [{ text: '工时可用秒表记录' }] },
  {
    version: '2.5.15',
    entries: [
      { text: '更换备件时可记录新旧备件', api: true },
      { text: '可查看备件更换详情', api: true },
    ],
  },
  { version: '2.5.13', entries: [{ text: '执行工单时可查看设备的标准作业程序', api: true }] },
  { version: '2.5.12', entries: [{ text: '自定义字段支持多选和级联选择', api: true }] },
  { version: '2.5.11', entries: [{ text: '新增自定义表格', api: true }] },
  { version: '2.5.10', entries: [{ text: '失效分析支持模式、原因和机理三级选择', api: true }] },
  { version: '2.5.8', entries: [{ text: '没有网络时可继续执行工单' }, { text: '恢复网络后自动同步' }] },
  { version: '2.5.7', entries: [{ text: '可提前下载工单供离线使用' }] },
  { version: '2.5.6', entries: [{ text: '新增维护活动的选择', api: true }] },
  { version: '2.5.5', entries: [{ text: '密码过期后登录时须先修改密码', api: true }] },
  { version: '2.5.4', entries: [{ text: '可记住账号并快速切换账号' }] },
  { version: '2.5.3', entries: [{ text: '新增泰语和越南语' }] },
  { version: '2.5.2', entries: [{ text: '新增德语和繁体中文' }] },
  { version: '2.5.1', entries: [{ text: '支持 Speedata 手持终端的内置扫描头' }] },
  {
    version: '2.5.0',
    entries: [{ text: '全新界面，按钮更大，便于戴手套操作' }, { text: '首页按设备、请求、维护和库存分为四个标签' }],
  },
  { version: '2.4.9', entries: [{ text: '首页显示待处理工单的数量', api: true }] },
  { version: '2.4.8', entries: [{ text: '可选择云服务器或企业自己的服务器' }] },
  { version: '2.4.6', entries: [{ text: '新增工单评论和附件', api: true }] },
];
