/** The company's rules for hardware that makes trouble on certain device models. */
import { textOfBase64 } from '../../base/encodings.ts';

export type HardwareFeature = 'camera' | 'barcode' | 'location' | 'bluetooth';

/** 1 warns after the use, 2 forbids it before. */
export type FeatureAction = 1 | 2;

interface Rule {
  feature: HardwareFeature;
  /** Device models. */
  devices: string[];
  action: FeatureAction;
  /** 1 applies the rule every other time. */
  random: 0 | 1;
  errorMsgLan1?: string;
  errorMsgLan2?: string;
  errorMsgLan3?: string;
}

/** The rule that applies now. Rules that cannot be read restrict nothing. */
export function ruleFor(
  setting: string,
  feature: HardwareFeature,
  action: FeatureAction,
  model: string,
): Rule | undefined {
  const rule = parseRules(setting).find((one) => one?.feature === feature);
  if (rule?.action !== action || !rule.devices?.includes(model)) return undefined;
  return rule.random === 1 && Math.random() < 0.5 ? undefined : rule;
}

function parseRules(base64: string): Rule[] {
  try {
    const rules = JSON.parse(textOfBase64(base64));
    return Array.isArray(rules) ? rules : [];
  } catch {
    return [];
  }
}
