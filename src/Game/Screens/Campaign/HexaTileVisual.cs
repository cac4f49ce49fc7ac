namespace Zorv.Screens;

/// A tile of the campaign's map, as it stands in the world.
public sealed class HexaTileVisual : Behaviour;
