using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A tile of a conquest: its look by its holder and how well, the fog over it, and the marks for the player.</summary>
public sealed class ConquestTileVisual : Behaviour
{
    private const float UnfogSeconds = 0.35f;

    [Bind] public SceneObject Fog = null!, NotFog = null!, hiLight = null!, expandableIndicator = null!;

    /// <summary>Foreign land first, then that of the player by level.</summary>
    [Bind] public SceneObject[] props = [];

    /// <summary>In the place of all props, while the flood has the land.</summary>
    [Bind] public SceneObject eroded = null!;
    [Bind] public ParticleEffect TileFx = null!, UpgradeFx = null!, SpecialFx = null!, ErosionFx = null!, FreedFx = null!;

    private RefreshInfo? refreshCache;

    /// <summary>What the tile shows: after a change, the state before it until the change is played.</summary>
    public sealed class RefreshInfo
    {
        public bool IsConquested { get; set; }

        /// <summary>Within the border of the player's land.</summary>
        public bool IsOwn { get; set; }

        public int Level { get; set; }

        public bool IsEroded { get; set; }

        /// <summary>The enemy that stands there. Land that is wholly taken has none.</summary>
        public ConquestUnit? Unit { get; set; }

        /// <summary>A box, or the sign of an enemy that has come by surprise.</summary>
        public bool HasThing { get; set; } = true;

        public bool IsUnitLocked { get; set; }
    }

    public ConquestTile Data { get; set; } = null!;

    public ConquestUnitVisual? UnitVisual { get; set; }

    public SceneObject? ObjectVisual { get; set; }

    public bool IsFog { get; private set; }

    /// <summary>Others have to fall before the leader on this tile.</summary>
    public bool IsUnitLocked { get; set; }

    /// <summary>A base counts when it is wholly taken.</summary>
    public bool IsConquested => Data.ConquestTileExcel.TileType == ConquestTileType.Base ? Data.ConquestState == TileState.FullyConquested
        : Data.IsConquested;

    public RefreshInfo RefreshCache => refreshCache ??= new()
    {
        IsConquested = IsConquested,
        IsOwn = Data.IsPlayerTerritory(),
        Level = Data.Level,
        IsEroded = Data.HasErosionEnemy,
        Unit = Data.ConquestState == TileState.FullyConquested && !Data.HasErosionEnemy ? null : Data.Unit,
        IsUnitLocked = IsUnitLocked,
    };

    public void ResetRefreshCache() => refreshCache = null;

    public void SetConquestTilePosition() => Transform.LocalPosition = HexLocation.LocationToVector(Data.Location);

    public void RefreshState(int maxOpenedStep)
    {
        SetFog(Data.Step > maxOpenedStep && !Data.ConquestTileExcel.NotMapFog);
        var shown = RefreshCache;
        eroded.SetActive(shown.IsEroded);
        var level = shown.IsEroded ? -1 : shown.IsConquested ? Math.Clamp(shown.Level, 1, props.Length - 1) : 0;
        for (var i = 0; i < props.Length; i++)
            props[i].SetActive(i == level);
        if (UnitVisual != null)
            UnitVisual.SetBossShieldFx(shown.IsUnitLocked && !IsFog);
    }

    private void SetFog(bool isOn)
    {
        IsFog = isOn;
        Fog.SetActive(isOn);
        NotFog.SetActive(!isOn);
        if (UnitVisual != null)
            UnitVisual.SceneObject.SetActive(!isOn);
        if (ObjectVisual != null)
            ObjectVisual.SetActive(!isOn);
    }

    /// <summary>The cloud thins out, and whatever stands below it appears.</summary>
    public IEnumerator CoUnfog(int maxOpenedStep)
    {
        for (var share = 1f; IsFog && share > 0; share -= Time.Delta / UnfogSeconds)
        {
            Fog.Transform.LocalScale = new Vector3(share);
            yield return null;
        }
        RefreshState(maxOpenedStep);
        Fog.Transform.LocalScale = Vector3.One;
        if (UnitVisual != null)
            yield return UnitVisual.CoPlayShowAni();
    }

    public void Select(bool select) => hiLight.SetActive(select);

    public void IndicateExpandable(bool isExpandable) => expandableIndicator.SetActive(isExpandable);

    public static IEnumerator CoPlayFx(ParticleEffect effect)
    {
        effect.SceneObject.SetActive(true);
        effect.Play();
        yield return new WaitSeconds(effect.Duration);
        if (effect != null)
            effect.SceneObject.SetActive(false);
    }
}
