using Newtonsoft.Json;

namespace Zorv.Data;

[WireNamespace("Zorv.Campaign")]
public sealed class HexaTile
{
    public HexaTile()
    {
    }

    /// <summary>Fog is no part of a copy: the stage and its save tell where it lies.</summary>
    public HexaTile(HexaTile other)
    {
        ResourcePath = other.ResourcePath;
        CanNotMove = other.CanNotMove;
        Location = other.Location;
        IsHide = other.IsHide;
        Strategy = other.Strategy?.Clone();
        Unit = other.Unit?.Clone();
    }

    /// <summary>Where its template lies.</summary>
    public string ResourcePath { get; set; } = "";

    /// <summary>Out of play, and not seen.</summary>
    public bool IsHide { get; set; }
    public bool IsFog { get; set; }
    public bool CanNotMove { get; set; }
    public HexLocation Location { get; set; }
    public Strategy? Strategy { get; set; }
    public HexaUnit? Unit { get; set; }

    /// <summary>The tile comes up before the player's eyes when the map is shown first.</summary>
    public bool PlayAnimation { get; set; }

    /// <summary>Came to fight the unit that stands here.</summary>
    [JsonIgnore] public HexaUnit? ChallengeUnit { get; set; }

    [JsonIgnore] public bool IsBattleReady => Unit != null && ChallengeUnit != null;

    [JsonIgnore] public bool StartTile => Strategy is { IsStart: true };

    /// <summary>Whether anything can stand here, whatever does now.</summary>
    public bool IsValidTile() => !CanNotMove && !IsHide && Strategy is not { Movable: false };

    public HexaTile Clone() => new(this);

    public HexaTileState ExtractTileState() => new() { IsHide = IsHide, IsFog = IsFog, CanNotMove = CanNotMove };
}
