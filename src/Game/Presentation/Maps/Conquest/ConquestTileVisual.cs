namespace Zorv.Presentation;

/// <summary>A tile of a conquest: its look by who holds it and how well, the fog over it, and the marks for the player.</summary>
public sealed class ConquestTileVisual : Behaviour
{
    [Bind] public SceneObject Fog = null!, NotFog = null!, hiLight = null!, expandableIndicator = null!;

    /// <summary>Foreign land first, then that of the player by level.</summary>
    [Bind] public SceneObject[] props = [];
    [Bind] public ParticleEffect TileFx = null!;

    public ConquestTile Data { get; set; } = null!;

    public ConquestUnitVisual? UnitVisual { get; set; }

    /// <summary>A box, or the sign of an enemy who has come by surprise.</summary>
    public SceneObject? ObjectVisual { get; set; }

    public bool IsFog { get; private set; }

    /// <summary>A base counts when it is wholly taken.</summary>
    public bool IsConquested => Data.ConquestTileExcel.TileType == ConquestTileType.Base ? Data.ConquestState == TileState.FullyConquested
        : Data.IsConquested;

    public void SetConquestTilePosition() => Transform.LocalPosition = HexLocation.LocationToVector(Data.Location);

    public void RefreshState(int maxOpenedStep)
    {
        IsFog = Data.Step > maxOpenedStep && !Data.ConquestTileExcel.NotMapFog;
        Fog.SetActive(IsFog);
        NotFog.SetActive(!IsFog);
        var level = IsConquested && !Data.HasErosionEnemy ? Math.Clamp(Data.Level, 1, props.Length - 1) : 0;
        for (var i = 0; i < props.Length; i++)
            props[i].SetActive(i == level);
        if (UnitVisual != null)
            UnitVisual.SceneObject.SetActive(!IsFog);
        if (ObjectVisual != null)
            ObjectVisual.SetActive(!IsFog);
    }

    public void Select(bool select) => hiLight.SetActive(select);

    public void IndicateExpandable(bool isExpandable) => expandableIndicator.SetActive(isExpandable);

    public System.Collections.IEnumerator CoPlayFx()
    {
        TileFx.SceneObject.SetActive(true);
        TileFx.Play();
        yield return new WaitSeconds(TileFx.Duration);
        if (TileFx != null)
            TileFx.SceneObject.SetActive(false);
    }
}

/// <summary>An enemy on a conquest's map: the figure of the battles, without its fighting parts.</summary>
public sealed class ConquestUnitVisual : Behaviour
{
    private const string Idle = "Base Layer.Normal.Idle";

    public ConquestUnit Data { get; set; } = null!;

    public static ConquestUnitVisual SetConquestUnit(CharacterVisual character)
    {
        var figure = character.SceneObject;
        DestroyNow(character);
        // They look for a battle.
        foreach (var part in figure.GetComponentsInChildren<Behaviour>(includeInactive: true))
            if (part is ZorvAimIK or ZorvLookIK or ZorvRotateBodyIK or EntityAudioController)
                part.Enabled = false;
        return figure.AddComponent<ConquestUnitVisual>();
    }

    protected override void OnEnable() => PlayIdle();

    public void PlayIdle() => GetComponent<Animator>()?.Play(Idle);
}
