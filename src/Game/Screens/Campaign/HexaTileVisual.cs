namespace Zorv.Screens;

/// <summary>A tile of the campaign's map, as it stands in the world.</summary>
public sealed class HexaTileVisual : Behaviour;
