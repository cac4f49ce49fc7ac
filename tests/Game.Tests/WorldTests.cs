using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

/// <summary>Screens read the game's data, of which there is one a process: these tests run when the others have ended.</summary>
[CollectionDefinition(World.Collection, DisableParallelization = true)]
public sealed class WorldTests;
