import { build, type InlineConfig, mergeConfig } from 'vite';

/** Vite takes the mode from the process it runs in, and tests and programs have another one than a build. */
export function compilar(opciones: InlineConfig): ReturnType<typeof build> {
  process.env.NODE_ENV = 'production';
  // On a busy machine the bundler would complain of its own plug-ins.
  const callada = { logLevel: 'warn', build: { rolldownOptions: { checks: { pluginTimings: false } } } };
  return build(mergeConfig(callada, opciones));
}

/** Builds the app into a folder. `ajustes` are the addresses of outside services, by the names of their settings. */
export async function construirApp(carpeta: string, ajustes: Record<string, string> = {}): Promise<void> {
  Object.assign(process.env, ajustes);
  await compilar({ build: { outDir: carpeta, emptyOutDir: true } });
}
