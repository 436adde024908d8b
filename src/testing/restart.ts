import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Arrivals } from '../providers/offline/arrivals';
import { Delivery } from '../providers/offline/delivery';
import { Outbox } from '../providers/offline/outbox';
import { QueueRequests } from '../providers/offline/queue-requests';
import { StoppedWork } from '../providers/offline/stopped-work';
import { TaskProvider } from '../providers/offline/task-provider';

/** The app is started again: of the work that waits it knows what the device has kept. */
export async function restart(): Promise<TaskProvider> {
  const services = [Outbox, QueueRequests, Arrivals, Delivery, StoppedWork, TaskProvider];
  const injector = createEnvironmentInjector(services, TestBed.inject(EnvironmentInjector));
  const taskCtrl = injector.get(TaskProvider);
  await injector.get(Outbox).ready;
  return taskCtrl;
}
