import { MeasuredParameter, Parameter, reachedLimit } from './parameter';

describe('reachedLimit', () => {
  const all = {
    parameter_warning_high: 80,
    parameter_alarm_high: '90',
    parameter_warning_low: 10,
    parameter_alarm_low: '5',
  };
  const measured = (
    limits: Partial<Parameter>,
    values: MeasuredParameter['readings']['values'],
  ): MeasuredParameter => ({
    item: limits as Parameter,
    readings: { values, time: values.map(() => '2026-01-01 08:00:00') },
  });

  it.each<[latest: number | string | null, message: string | undefined, level?: number]>([
    ['95', 'ALARM_HIGH_REACHED', 90],
    [85, 'WARNING_HIGH_REACHED', 80],
    ['80', 'WARNING_HIGH_REACHED', 80],
    [79.9, undefined],
    // As texts, "9" would lie above "80".
    ['9', 'WARNING_LOW_REACHED', 10],
    [5, 'ALARM_LOW_REACHED', 5],
    [null, undefined],
    ['', undefined],
  ])('%o reaches %s', (latest, message, level) => {
    expect(reachedLimit(measured(all, [50, latest]))).toEqual(message && expect.objectContaining({ message, level }));
  });

  it('knows neither readings nor limits that are not there', () => {
    expect(reachedLimit(measured(all, []))).toBeUndefined();
    expect(reachedLimit(measured({ parameter_alarm_low: null, parameter_warning_low: '' }, [-5]))).toBeUndefined();
    expect(reachedLimit(measured({ parameter_alarm_high: 0 }, [0]))?.level).toBe(0);
  });

  it('takes a low limit before a high one', () => {
    const overlapping = { parameter_alarm_high: 10, parameter_warning_low: 20 };
    expect(reachedLimit(measured(overlapping, [15]))?.message).toBe('WARNING_LOW_REACHED');
  });
});
