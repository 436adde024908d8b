/** Everything that a site changes. The values here run the app against the demo server that served it. */
const port = location.port || '8100';

/** Put in by the project's build command. */
declare const BUILD_DATE: string | undefined;

export const settings = {
  /** Scheme and host of the maker's two cloud servers: no path, no trailing slash. */
  cloud_url: `http://localhost:${port}`,
  europe_cloud_url: `http://127.0.0.1:${port}`,

  /** The notification node servers beside them. */
  cloud_node_url: `http://localhost:${port}`,
  europe_cloud_node_url: `http://127.0.0.1:${port}`,
  /** Base64 of user and password, joined by a colon, for the node servers' REST calls. */
  node_credential: 'ZGVtbzpkZW1v',
  /** Sent in place of the login token to the two cloud node servers. */
  cloud_node_token: 'demo-node-access',

  /** Tells the server that a request for a lost password comes from this app. */
  password_reset_token: 'demoResetToken00',

  /** Access keys of the map view and of its coordinate service; without them the app draws its own plain map. */
  map_key: '',
  map_script_url: 'https://api.map.baidu.com/api',
  map_conversion_key: '',
  map_conversion_url: `http://localhost:${port}`,

  /** The ids of the sites where equipment that isn't available needs a remark. */
  sites_with_remarks: [] as string[],

  maker_url: `http://localhost:${port}`,
  survey_url: `http://localhost:${port}/survey`,

  /** The maker's community site: it must know the same key suffix of ten characters. */
  community_url: `http://localhost:${port}`,
  community_mail_domain: 'community.example',
  community_key_suffix: 'ABCDEFGHIJ',

  /** The app's entries in the app stores. */
  ios_app_id: '0000000000',
  android_package_id: 'com.tarvo.mobile',

  /** What the user shares; `ios_store_url` is for the languages without a link of their own. */
  android_download_url: `http://localhost:${port}/download/android`,
  ios_store_url: `http://localhost:${port}/download/ios`,
  ios_store_urls: {
    cn: `http://localhost:${port}/download/ios/cn`,
    hk: `http://localhost:${port}/download/ios/hk`,
    fr: `http://localhost:${port}/download/ios/fr`,
  } as Record<string, string>,

  support_mail: 'support@tarvo.example',

  build_date: typeof BUILD_DATE === 'string' ? BUILD_DATE : 'development',
};
