// What client and server share: every area sees every other, and none sees a screen.
global using Zorv.Accounts;
global using Zorv.Assets;
global using Zorv.Battles;
global using Zorv.Core;
global using Zorv.Data;
global using Zorv.Engine;
global using Zorv.Network;
global using Zorv.Presentation;
global using Zorv.Rules;
global using Zorv.Tables;
// The registry of table kinds; the catalog of downloaded archives has the same name in its own area.
global using TableCatalog = Zorv.Tables.TableCatalog;
