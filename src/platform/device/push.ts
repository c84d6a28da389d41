/** The service by which a company reaches its devices. Only a native shell is registered with one. */
export interface PushService {
  /** Whoever registers last is told, at once of the device's id and from then on of every message. */
  register(options: PushOptions, listener: PushListener): void;
}

export interface PushOptions {
  /** Of the deployment, where the platform asks for one. */
  senderID: string;
}

export interface PushListener {
  registered(registrationId: string): void;
  notified(notification: PushNotification): void;
  failed(words: string): void;
}

export interface PushNotification {
  message: string;
  NotificationType?: number | string;
  /** The fields that the company has added. One platform puts them into a `body`. */
  additionalData: Readonly<Record<string, unknown>>;
}
