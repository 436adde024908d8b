import { TestBed } from '@angular/core/testing';
import { FileViewer } from '../../platform/file-viewer';
import { WebBrowser } from '../../platform/web-browser';
import { DialogProvider } from '../../providers/dialog-provider';
import { EamServer } from '../../providers/server/eam-server';
import { ServiceUrlProvider } from '../../providers/server/service-url-provider';
import { settings } from '../../settings';
import { AppUpdate, compareVersion } from './app-update';

const OWN = 'https://eam.example';

it.each([
  ['2.5.41', true],
  ['2.5.42', false],
  ['2.6', false],
  ['3', false],
  ['2.5', true],
  ['2.5.41.1', true],
  ['2.5.041', true],
  ['2.4.99', true],
  ['2.x.42', false],
])('2.5.41 needs no update when %s is offered: %s', (offered, current) => {
  expect(compareVersion('2.5.41', offered)).toBe(current);
});

/** What each server answers: a version, a refusal (null), or nothing at all (undefined). */
async function check(own: string | null | undefined, cloud?: string | null, purl = OWN) {
  const requests: [host: string, authorization?: string][] = [];
  vi.stubGlobal('fetch', async (url: string, { headers }: { headers: Record<string, string> }) => {
    requests.push([new URL(url).origin, headers['Authorization']]);
    const version = url.startsWith(OWN) ? own : cloud;
    if (version === undefined) throw new TypeError('Failed to fetch');
    return Response.json(version === null ? { error: { code: 500 } } : { data: { version } });
  });
  TestBed.inject(EamServer).token = 'secret';
  await TestBed.inject(ServiceUrlProvider).ready;
  TestBed.inject(ServiceUrlProvider).purl = purl;
  const update = TestBed.runInInjectionContext(() => new AppUpdate());
  await update.checkUpdateApp();
  return { update, requests };
}

describe('the version check', () => {
  const ownApk = `${OWN}/tarvo/mobile/TarvoMobile2.apk`;
  const cloudApk = `${settings.cloud_url}/tarvo/mobile/TarvoMobile2.apk`;

  it.each([
    ['a newer one here', '2.6.0', '2.7.0', 2, ownApk],
    ['a newer one in the cloud', '2.5.41', '2.6.0', 2, cloudApk],
    ['none', '2.5.41', '2.5.41', 1, cloudApk],
    ['none here, and the cloud is out of reach', '2.5.41', undefined, -1, ownApk],
    ['only the cloud answers', null, '2.5.41', 1, cloudApk],
    ['nobody answers', undefined, null, -1, ''],
  ] as const)('finds %s', async (_, own, cloud, state, url) => {
    const { update } = await check(own, cloud);
    expect([update.update_available, update.url_apk]).toEqual([state, url]);
  });

  it('gives the login token to the chosen server only', async () => {
    expect((await check('2.5.41', '2.5.41')).requests).toEqual([
      [OWN, 'Bearer secret'],
      [settings.cloud_url, undefined],
    ]);
    expect((await check('', '2.5.41', `${settings.cloud_url}/`)).requests).toEqual([
      [settings.cloud_url, 'Bearer secret'],
      [settings.cloud_url, 'Bearer secret'],
    ]);
  });
});

it('installs a complete package only', async () => {
  const { update } = await check('2.6.0');
  const opened = vi.spyOn(TestBed.inject(FileViewer), 'open').mockResolvedValue();
  const outside = vi.spyOn(TestBed.inject(WebBrowser), 'openOutside').mockReturnValue();
  const toast = vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();

  vi.stubGlobal('fetch', async () => new Response(null, { status: 404 }));
  await update.downloadNewVersion();
  expect(outside).toHaveBeenCalledWith(update.url_apk);
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
  await update.downloadNewVersion();
  expect(toast.mock.calls).toEqual([['NO_NETWORK']]);
  expect(opened).not.toHaveBeenCalled();

  vi.stubGlobal('fetch', async () => new Response('package'));
  await update.downloadNewVersion();
  expect(opened).toHaveBeenCalledOnce();
});
