/**
 * Runs the rules of the tax authority over an e-invoice, beside the app: they are XSLT, and compiling them takes seconds. The processor is a
 * library for servers, shipped as it is; what it asks of a server is not needed here.
 */
import processorUrl from 'saxon-js/SaxonJS2N.js?url';

interface Processor {
  XPath: { evaluate(expression: string, context: null, options: { params: object }): unknown };
  serialize(node: unknown): string;
}

interface Server {
  module: { exports: Partial<Processor> };
  require: (name: string) => object;
  global: unknown;
  process: object;
}

/** The parts of a server that it asks for; only a stream has to be there. */
const partOf = (name: string): object => (name === 'stream' ? { Stream: class {} } : {});

/** Modules are strict, which the processor was not written for. */
declare function importScripts(url: string): void;

function load(): Processor {
  const server = self as unknown as Server;
  server.module = { exports: {} };
  server.global = self;
  server.process = { argv: [], env: {}, cwd: () => '/', versions: { node: '20' }, platform: 'browser' };
  server.require = partOf;
  importScripts(processorUrl);
  return server.module.exports as Processor;
}

const TRANSFORM = "transform(map { 'stylesheet-text': $rules, 'source-node': parse-xml($document) })?output";

let processor: Processor | undefined;

self.onmessage = ({ data }: MessageEvent<{ rules: string; document: string }>) => {
  processor ??= load();
  const { serialize, XPath } = processor;
  const report = XPath.evaluate(TRANSFORM, null, { params: data });
  self.postMessage(serialize(report));
};
