/*
 * Drives the map page without rendering it: fake position and compass services hand over their
 * callbacks, and a replaced document.head.append answers the requests for conversion. Fake timers
 * carry the page past its 500 ms delay. The tests follow distance, arrow and markers from reading
 * to reading, with the service reachable and not, and check the measuring functions by themselves.
 */
import { Injector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Compass } from '../../../platform/compass';
import { GeoLocation, Position } from '../../../platform/geo-location';
import { OpenPage } from '../../../providers/navigation/open-page';
import { MapDot } from '../map-dot';
import { bearing, getDistance } from './coordinates';
import { ModalMapPage } from './modal-map.page';

/**
 * One dot has its latitude and longitude as text, the other as numbers; the page must take both.
 */
const request: MapDot = { latitude: '52.01', longitude: '10', title: 'Request', type: 'request' };
const asset: MapDot = { latitude: 52, longitude: 10.02, title: 'P-1 Press', type: 'asset' };
const here = { latitude: 52, longitude: 10 };

/** The conversion service: moves every point a little, unless it is out of reach. */
function serveConversion(reachable = true): URLSearchParams[] {
  const asked: URLSearchParams[] = [];
  vi.spyOn(document.head, 'append').mockImplementation((node) => {
    const script = node as HTMLScriptElement;
    const { searchParams } = new URL(script.src);
    asked.push(searchParams);
    const result = searchParams
      .get('coords')!
      .split(';')
      .map((point) => {
        const [x, y] = point.split(',').map(Number);
        return { x: x + 0.1, y: y + 0.1 };
      });
    // Answers after append has returned, as a script would, by the named callback or by onerror.
    queueMicrotask(() => {
      const answer = (window as unknown as Record<string, (reply: object) => void>)[searchParams.get('callback')!];
      if (reachable) answer({ result });
      else script.onerror?.('');
    });
  });
  return asked;
}

/**
 * Builds the page with its own injector. Each fake watch keeps the page's callback in device and
 * returns a spy as its stop function.
 */
function openMap(dots: MapDot[]) {
  const stop = { position: vi.fn(), compass: vi.fn() };
  const device = {} as { moveTo: (position: Position) => void; turnTo: (heading: number) => void };
  const providers = [
    { provide: OpenPage, useValue: new OpenPage('ModalMapPage', { dots }, false) },
    {
      provide: GeoLocation,
      useValue: { watch: (tell: typeof device.moveTo) => ((device.moveTo = tell), stop.position) },
    },
    { provide: Compass, useValue: { watch: (tell: typeof device.turnTo) => ((device.turnTo = tell), stop.compass) } },
  ];
  const injector = Injector.create({ providers, parent: TestBed.inject(Injector) });
  const page = runInInjectionContext(injector, () => new ModalMapPage());
  // The page hands back no promise for a position, so advancing by 0 ms lets the conversion
  // finish.
  const moveTo = async (position: Position) => {
    device.moveTo(position);
    await vi.advanceTimersByTimeAsync(0);
  };
  return { page, stop, moveTo, turnTo: (heading: number) => device.turnTo(heading) };
}

const titles = (page: ModalMapPage) => page.markers.map(({ title }) => title);

beforeEach(() => void vi.useFakeTimers());

it('leads to the request, and to the asset when asked', async () => {
  const asked = serveConversion();
  const { page, stop, moveTo, turnTo } = openMap([request, asset]);
  await vi.advanceTimersByTimeAsync(500);
  expect(Object.fromEntries(asked[0])).toMatchObject({ coords: '10,52.01;10.02,52', from: '1', to: '5' });
  expect(page.type_to).toBe('request');

  // The first position has no earlier one to measure from, so the distance appears with the
  // second: 0.01 degrees of latitude are 1111 m.
  await moveTo(here);
  expect(page.distance).toBeUndefined();
  await moveTo(here);
  expect([page.distance, page.unit]).toEqual([1111, 'm']);

  page.goToAsset();
  expect([page.type_to, page.distance, page.unit]).toEqual(['asset', 1365, 'm']);
  expect(page.options.centre.lng).toBeCloseTo(10.12);
  turnTo(0);
  expect(page.to_turn).toBeCloseTo(90, 0);
  // Facing the target leaves a difference of 0, which the page gives as 360.
  turnTo(page.to_turn);
  expect(page.to_turn).toBe(360);

  page.ngOnDestroy();
  expect(stop.position).toHaveBeenCalledOnce();
  expect(stop.compass).toHaveBeenCalledOnce();
});

it('shows the device with every seventh reading', async () => {
  serveConversion();
  const { page, moveTo, turnTo } = openMap([asset]);
  // A position counts as a reading too, so this is the first and the turn after the loop the
  // seventh.
  await moveTo(here);
  for (let reading = 2; reading <= 6; reading++) turnTo(45);
  expect(titles(page)).toEqual(['P-1 Press']);
  turnTo(45);
  expect(titles(page)).toEqual(['P-1 Press', 'YOU']);
  expect(page.markers[1].rotation).toBe(45);
});

it('works without the conversion service, with all points as GPS gives them', async () => {
  const asked = serveConversion(false);
  const { page, moveTo } = openMap([asset]);
  await vi.advanceTimersByTimeAsync(500);
  await moveTo({ latitude: 52, longitude: 10.12 });
  // Measured from the position before, 0.1 degrees of longitude away at latitude 52: about 6840 m,
  // cut to 6 km.
  await moveTo(here);
  expect([page.distance, page.unit]).toEqual([6, 'km']);
  expect(page.markers[0].point).toEqual({ lat: 52, lng: 10.02 });
  // The first failure settled the matter, so the positions sent no request of their own.
  expect(asked).toHaveLength(1);
});

it('opens without any point', async () => {
  serveConversion();
  const { page, moveTo } = openMap([]);
  page.goToMe();
  expect(page.options.centre).toEqual({ lat: 0, lng: 0 });
  await moveTo(here);
  page.goToMe();
  expect(page.options.centre.lat).toBeCloseTo(52.1);
  expect(page.distance).toBeUndefined();
});

it('measures ways on the globe', () => {
  const berlin = { lat: 52.52, lng: 13.405 };
  const paris = { lat: 48.857, lng: 2.352 };
  expect(getDistance(berlin, berlin)).toBe(0);
  // A precision of -1 allows a difference of just under 5, here in km.
  expect(getDistance(berlin, paris) / 1000).toBeCloseTo(877, -1);
  expect(bearing(berlin, paris)).toBeCloseTo(246, -1);
  expect(bearing(paris, { lat: 50, lng: paris.lng })).toBe(0);
});
