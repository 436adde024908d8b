/*
 * Plays the native half of a Capacitor app, so that the web code runs in a browser as if on a
 * phone. install() puts a message door, the list of plugins and Capacitor's bridge script into the
 * page; the bridge then posts calls to receive(), which records them, checks them against the
 * methods found in the installed sources and sends back what answer() returns. emit() goes the
 * other way, through the listeners the app has registered. Files, secrets and listeners belong to
 * the instance, so they outlast a reload of the page.
 */
import type { Page } from '@playwright/test';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

export type Platform = 'android' | 'ios';

/** A call as the app's web view posts it to the native side. */
interface Call {
  callbackId: string;
  pluginId: string;
  methodName: string;
  options: { path?: string; directory?: string; data?: string; prefixedKey?: string; eventName?: string };
}

const ROOT = 'file:///app/files/';
/**
 * Both platforms use this one script, which tells them apart by the door it finds on window. The
 * path is relative, so the tests must run from the project's root.
 */
const BRIDGE = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js';

/** Its methods are those of a script of its own, which calls the native ones. */
const WITH_SCRIPT = 'SecureStorage';

/**
 * The native side of the app, as far as a journey needs it, behind Capacitor's own bridge. It has the plugins and the
 * methods that the installed sources have, so that a wrong call shows.
 */
export class NativeSide {
  /** "App.minimizeApp", in their order. */
  readonly calls: string[] = [];
  /**
   * Such a call is answered all the same, so a test has to look at this list itself.
   */
  readonly wrongCalls: string[] = [];
  private readonly methods: Map<string, Map<string, string>>;
  private readonly files = new Map<string, Buffer>();
  private readonly secrets = new Map<string, string>();
  /** After a search without an answer an iPhone's plugin answers none until a watch is cleared. */
  private isPlaceLost = true;
  private readonly listeners: { event: string; callbackId: string }[] = [];

  constructor(
    private readonly page: Page,
    private readonly platform: Platform,
    private readonly origin: string,
  ) {
    this.methods = nativeMethods(platform);
  }

  /** Before the app is opened. */
  async install(): Promise<void> {
    await this.page.exposeFunction('postToNative', (call: Call) => this.receive(call));
    await this.page.route('**/_capacitor_file_/**', (route) => {
      // decodeURI undoes the escapes of the address, so that it equals the path the file was
      // written under. An empty file is still served, because an empty Buffer is truthy; only an
      // unknown path gives 404.
      const body = this.files.get(decodeURI(route.request().url().split('/files/')[1]!));
      return route.fulfill(body ? { body } : { status: 404 });
    });
    const headers = [...this.methods].map(([name, methods]) => ({
      name,
      methods: [...methods].map(([name, rtype]) => ({ name, rtype })),
    }));
    // Android's door takes text and the iPhone's takes an object, so only the first has to be
    // parsed. The bridge uses prompt for questions it needs answered at once on iOS; the fixed
    // 'false' keeps a dialog from opening.
    const doors = {
      android: 'window.androidBridge = { postMessage: (text) => postToNative(JSON.parse(text)) };',
      ios: `window.webkit = { messageHandlers: { bridge: { postMessage: (call) => postToNative(call) } } };
        window.prompt = () => 'false';`,
    };
    // The order matters: the bridge reads the address, the door and the headers while it runs, so
    // they are set before its text. The changed find gives an unknown method the kind 'promise',
    // which lets the call travel to receive() and end up in wrongCalls. It searches a copy of the
    // array, as searching the array itself would call the changed find again without end.
    await this.page.addInitScript(`
      window.WEBVIEW_SERVER_URL = '${this.origin}';
      ${doors[this.platform]}
      window.Capacitor = { Plugins: {}, PluginHeaders: ${JSON.stringify(headers)} };
      ${readFileSync(BRIDGE, 'utf8')}
      // A method that there isn't is called all the same: this side knows.
      for (const { name, methods } of Capacitor.PluginHeaders) {
        if (name === '${WITH_SCRIPT}') continue;
        methods.find = (isMeant) => [...methods].find(isMeant) ?? { rtype: 'promise' };
      }`);
  }

  /** Something happens on the phone, for example its back button. */
  async emit(plugin: string, event: string): Promise<void> {
    for (const { callbackId } of this.listeners.filter((listener) => listener.event === `${plugin}.${event}`)) {
      await this.reply({ callbackId, success: true, save: true, data: {} });
    }
  }

  private async receive(call: Call): Promise<void> {
    const { callbackId, pluginId, methodName, options } = call;
    // Log output and messages without a plugin are dropped before recording, so they don't show up
    // in calls.
    if (pluginId === 'Console' || !pluginId) return;
    const name = `${pluginId}.${methodName}`;
    this.calls.push(name);
    // A listener gets no reply now; its callbackId is kept for emit(), which may use it many
    // times.
    if (methodName === 'addListener') {
      this.listeners.push({ event: `${pluginId}.${options.eventName}`, callbackId });
      return;
    }
    if (!this.methods.get(pluginId)?.has(methodName)) this.wrongCalls.push(name);
    try {
      // An answer of undefined becomes an empty object, and an error thrown in answer() rejects
      // the app's promise. An answer that never settles leaves that promise open.
      await this.reply({ callbackId, success: true, data: (await this.answer(name, options)) ?? {} });
    } catch (error) {
      await this.reply({ callbackId, success: false, error: { message: (error as Error).message } });
    }
  }

  private async reply(result: object): Promise<void> {
    // The function is sent to the page as text, so it can use only its argument and what the page
    // itself has.
    const tell = (result: object) =>
      (window as unknown as { Capacitor: { fromNative: (result: object) => void } }).Capacitor.fromNative(result);
    // The journey may be over.
    await this.page.evaluate(tell, result).catch(() => undefined);
  }

  /** Plugins that have nothing to say aren't named. */
  private async answer(name: string, { path = '', directory, data = '', prefixedKey = '' }: Call['options']) {
    // Other folders are open to the user, or go into the backup.
    const own = this.platform === 'ios' ? 'LIBRARY_NO_CLOUD' : 'DATA';
    // On iOS even 'DATA' is refused here, and so is a call that names no directory.
    if (name.startsWith('Filesystem.') && directory !== own) throw new Error('No access');
    const uri = ROOT + path;
    switch (name) {
      case 'Device.getInfo':
        return { osVersion: '15', manufacturer: 'Maker', model: 'Phone', platform: this.platform };
      case 'Device.getLanguageTag':
        return { value: 'en-GB' };
      case 'Network.getStatus':
        return { connected: true, connectionType: 'wifi' };
      case 'CapacitorWifi.getSsid':
        return { ssid: 'PLANT' };
      case 'Badge.isSupported':
        return { isSupported: true };
      case 'LocalNotifications.requestPermissions':
        return { display: 'granted' };
      case 'Geolocation.clearWatch':
        return void (this.isPlaceLost = false);
      case 'Geolocation.getCurrentPosition':
        // This promise never settles, so the app has to give up by a time limit of its own.
        if (this.isPlaceLost) return new Promise<never>(() => undefined);
        return { coords: { latitude: 53, longitude: 10 } };
      case 'SecureStorage.internalGetItem':
        return { data: this.secrets.get(prefixedKey) ?? null };
      case 'SecureStorage.internalSetItem':
        return void this.secrets.set(prefixedKey, data);
      case 'SecureStorage.internalRemoveItem':
        return { success: this.secrets.delete(prefixedKey) };
      case 'Filesystem.writeFile':
        this.files.set(path, Buffer.from(data, 'base64'));
        return { uri };
      case 'Filesystem.appendFile':
        // The file must have been written before: without one concat throws, and the app gets a
        // failed call.
        return void this.files.set(path, Buffer.concat([this.files.get(path)!, Buffer.from(data, 'base64')]));
      case 'Filesystem.stat':
        if (!this.files.has(path)) throw new Error('No such file');
        return { type: 'file', uri };
      case 'Filesystem.readdir': {
        // Folders exist only as the beginnings of file paths. For 'out' the file 'out/1.jpg' is
        // listed as '1.jpg', and an unknown folder gives an empty list, not an error.
        const names = [...this.files.keys()].filter((file) => file.startsWith(`${path}/`));
        return { files: names.map((file) => ({ name: file.slice(path.length + 1), mtime: Date.now() })) };
      }
      case 'Filesystem.getUri':
        return { uri };
      case 'Filesystem.deleteFile':
        return void this.files.delete(path);
      case 'Camera.getPhoto':
        // A screenshot of the page serves as a real JPEG, and the route in install() delivers it
        // under webPath. The next photo replaces it.
        this.files.set('photo.jpg', await this.page.screenshot({ type: 'jpeg' }));
        return { webPath: `${this.origin}/_capacitor_file_/app/files/photo.jpg`, format: 'jpeg' };
      default:
        return undefined;
    }
  }
}

/** What each plugin can be called for, with the kind of its answer. */
function nativeMethods(platform: Platform): Map<string, Map<string, string>> {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: object };
  const folders = Object.keys(dependencies).map((name) => join('node_modules', name));
  const plugins = folders.filter((folder) => 'capacitor' in JSON.parse(readFileSync(`${folder}/package.json`, 'utf8')));
  const found = new Map<string, Map<string, string>>();
  // The app's own platform folder is searched as well, so plugins that live in the app itself are
  // found.
  for (const folder of [...plugins.map((plugin) => join(plugin, platform)), platform]) {
    const sources = readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.(java|kt|swift|m)$/.test(name) && !/test/i.test(name))
      .map((name) => readFileSync(join(folder, name), 'utf8'));
    for (const source of sources) {
      // Each pattern has its own group, and filter drops the two that didn't match. A source with
      // jsName = "Badge" gives [match, undefined, 'Badge', undefined], which shrinks to [match,
      // 'Badge'].
      const [, plugin] =
        /@CapacitorPlugin\([^"]*"(\w+)"|jsName = "(\w+)"|CAP_PLUGIN\(\w+, "(\w+)"/.exec(source)?.filter(Boolean) ?? [];
      if (!plugin) continue;
      // A plugin may be spread over several sources; they all add to the same map.
      const methods = found.get(plugin) ?? new Map([['removeAllListeners', 'promise']]);
      found.set(plugin, methods);
      for (const name of ['checkPermissions', 'requestPermissions']) methods.set(name, 'promise');
      for (const name of ['addListener', 'removeListener']) methods.set(name, 'none');
      // An annotation with RETURN_CALLBACK gives the kind 'callback', one without a return type
      // gives 'promise'. The name is that of the next function after it.
      for (const [, kind = 'promise', name] of source.matchAll(
        /@PluginMethod(?:\([^)]*RETURN_(\w+)\))?[\s\S]*?\b(?:void|fun) (\w+)\(/g,
      )) {
        methods.set(name!, kind.toLowerCase());
      }
      // Swift lists and Objective-C macros both end here: CAPPluginReturnPromise and .promise each
      // become 'promise'.
      for (const [, name, kind] of source.matchAll(
        /(?:name: "|CAP_PLUGIN_METHOD\()(\w+)"?, (?:returnType: )?(?:\.|CAPPluginReturn)(\w+)/g,
      )) {
        methods.set(name!, kind!.toLowerCase());
      }
      for (const [, name] of source.matchAll(/\.init\(#selector\((\w+)\)\)/g)) methods.set(name!, 'promise');
    }
  }
  return found;
}
