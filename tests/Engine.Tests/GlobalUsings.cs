global using Zorv.Engine.Testing;
