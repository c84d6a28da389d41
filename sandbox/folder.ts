/** Finds the modules of a folder by their being there, so that a new subject is a new file and no list is edited. */
import { readdir } from 'node:fs/promises';

/** In the order of their names, without tests and the folder's own index. */
export async function modulesIn<Module>(folder: URL): Promise<Module[]> {
  const names = (await readdir(folder)).filter((name) => /^(?!index\.)\w+\.ts$/.test(name)).sort();
  return Promise.all(names.map((name) => import(new URL(name, folder).href)));
}

/** What the modules export as their default; helpers beside them export none. */
export async function defaultsIn<Default>(folder: URL): Promise<Default[]> {
  const modules = await modulesIn<{ default?: Default }>(folder);
  return modules.flatMap((module) => module.default ?? []);
}
