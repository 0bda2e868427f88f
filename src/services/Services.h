/*
 * Gathers references to the outside services in one struct, with forward declarations only, so
 * whoever uses a service includes its header as well. The references are bound when a Services is
 * made, and the objects behind them must outlive it.
 */
#pragma once

class Adverts;
class Analytics;
class Backend;
class CrashReports;
class Device;
class GamesService;
class LocalNotifications;
class Network;
class Purchases;
class PushMessages;
class Sharing;
class SignIn;
class Support;

// The outside world, as the running game sees it.
struct Services {
  Device& device;
  Network& network;
  LocalNotifications& notifications;
  PushMessages& push;
  SignIn& signIn;
  Sharing& sharing;
  Adverts& adverts;
  Purchases& purchases;
  Support& support;
  CrashReports& crashReports;
  Analytics& analytics;
  Backend& backend;
  GamesService& games;

  static Services& Get();
  static bool Exist();
};
