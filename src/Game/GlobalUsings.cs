// The client is one assembly whose areas call each other both ways: every area sees every other.
global using Zorv.Accounts;
global using Zorv.App;
global using Zorv.Assets;
global using Zorv.Battles;
global using Zorv.Core;
global using Zorv.Data;
global using Zorv.Engine;
global using Zorv.Minigames;
global using Zorv.Network;
global using Zorv.Presentation;
global using Zorv.Rules;
global using Zorv.Screens;
global using Zorv.Tables;
global using Zorv.Ui;
// The registry of table kinds; the catalog of downloaded archives has the same name in its own area.
global using TableCatalog = Zorv.Tables.TableCatalog;
