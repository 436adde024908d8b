import { inject } from '@angular/core';
import { FileViewer } from '../../platform/file-viewer';
import { WebBrowser } from '../../platform/web-browser';
import { Action } from '../../providers/action';
import { APP_VERSION } from '../../providers/records/basic-data-provider';
import { Data, EamServer } from '../../providers/server/eam-server';
import { RequestFailure } from '../../providers/server/request-failure';
import { ServiceUrlProvider } from '../../providers/server/service-url-provider';
import { settings } from '../../settings';

const FOLDER = '/tarvo/mobile/';
const PACKAGE = 'TarvoMobile2.apk';

/** Looks for a newer Android package, on the user's server first and then on the cloud server. A screen's field. */
export class AppUpdate {
  private readonly server = inject(EamServer);
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly viewer = inject(FileViewer);
  private readonly browser = inject(WebBrowser);

  readonly downloading = new Action();
  readonly current_version = APP_VERSION;
  /** 0 while it looks, 1 up to date, 2 there is a newer version, -1 nobody could tell. */
  update_available: -1 | 0 | 1 | 2 = 0;
  /** On the server that answered last. */
  url_apk = '';

  async checkUpdateApp(): Promise<void> {
    await this.serviceURL.ready;
    const offered = await this.offeredBy(this.serviceURL.purl);
    if (offered && !compareVersion(this.current_version, offered)) this.update_available = 2;
    else await this.checkCloudVersion();
  }

  async checkCloudVersion(): Promise<void> {
    this.update_available = 0;
    const offered = await this.offeredBy(settings.cloud_url);
    this.update_available = !offered ? -1 : compareVersion(this.current_version, offered) ? 1 : 2;
  }

  async downloadNewVersion(): Promise<void> {
    const { url_apk } = this;
    await this.downloading.run(async () => {
      try {
        const file = await this.server.file('', { baseUrl: url_apk, authorized: this.isOnChosenServer(url_apk) });
        await this.viewer
          .open(file, PACKAGE, 'apk', 'application/vnd.android.package-archive')
          .catch((error) => console.debug('The package was not opened', error));
      } catch (failure) {
        if (!(failure instanceof RequestFailure && failure.status === 404)) throw failure;
        this.browser.openOutside(url_apk);
      }
    }, 'LOADING');
  }

  private async offeredBy(baseUrl: string): Promise<string | undefined> {
    const folder = baseUrl.replace(/\/+$/, '') + FOLDER;
    try {
      const options = { baseUrl: folder, authorized: this.isOnChosenServer(folder) };
      const { data } = await this.server.get<Data<{ version?: string }>>('version.php', options);
      if (!data.version) return undefined;
      this.url_apk = folder + PACKAGE;
      return String(data.version);
    } catch {
      return undefined;
    }
  }

  /** The login token is for that server alone. */
  private isOnChosenServer(url: string): boolean {
    return url.startsWith(this.serviceURL.purl.replace(/\/+$/, '') + FOLDER);
  }
}

/** Whether the current version needs no update. The first place that either of them lacks ends the comparison. */
export function compareVersion(current: string, offered: string): boolean {
  const [mine, theirs] = [current.split('.'), offered.split('.')];
  for (let place = 0; place < 4; place++) {
    if (!mine[place] || !theirs[place]) return true;
    if (Number(mine[place]) > Number(theirs[place])) return true;
    if (Number(mine[place]) < Number(theirs[place])) return false;
  }
  return true;
}
