global using Zorv.Game.Tests.Accounts;
global using Zorv.Game.Tests.Data;
