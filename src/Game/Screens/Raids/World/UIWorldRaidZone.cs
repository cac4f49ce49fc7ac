namespace Zorv.Screens;

/// <summary>A part of the season's place, with a balloon for each boss that may come there.</summary>
public sealed class UIWorldRaidZone : Behaviour
{
    private List<UIWorldRaidZoneBalloon>? balloons;

    public List<UIWorldRaidZoneBalloon> Balloons => balloons ??= GetComponentsInChildren<UIWorldRaidZoneBalloon>(includeInactive: true);

    public bool IsZoneOpened { get; set; } = true;

    /// <summary>Two beaten bosses share one place, and the player looks at one of them.</summary>
    public bool IsPhaseChangeMode { get; set; }

    private IEnumerable<UIWorldRaidZoneBalloon> Playable => Balloons.Where(static balloon => balloon.IsPlayable);

    /// <summary>A boss that isn't part of the season has no balloon.</summary>
    public void SetBalloons(long seasonId)
    {
        foreach (var balloon in Balloons)
        {
            balloon.IsPlayable = balloon.SetBossInfo(seasonId);
            balloon.SceneObject.SetActive(balloon.IsPlayable);
            if (!balloon.IsPlayable)
                continue;
            balloon.SetPortrait();
            balloon.StopFloatingTween();
        }
    }

    public void Refresh(bool fromEnter)
    {
        foreach (var balloon in Playable)
            balloon.CheckAppearState(!fromEnter);
        foreach (var balloon in Playable)
            balloon.SceneObject.SetActive(!balloon.CheckHideToSpawn(Balloons));
    }

    /// <summary>The groups that can be reached here.</summary>
    public List<long> GetActiveBossList()
    {
        if (IsPhaseChangeMode)
            return [.. Balloons.Where(static balloon => balloon.PhaseChangeMode_BossAppear).Select(static balloon => balloon.GetBalloonGroupId())];
        var hidden = GetAnotherBossHideIdsByBossSpawn();
        return [.. Playable.Select(static balloon => balloon.GetBalloonGroupId()).Where(id => !hidden.Contains(id))];
    }

    /// <summary>Those whose place another has taken.</summary>
    public List<long> GetAnotherBossHideIdsByBossSpawn() =>
    [
        .. Playable.Where(static balloon => balloon.CurrentAppearState != WorldRaidObject.BossAppearState.Ready
            && balloon.IsHideAnotherBossParcelWhenSpawn()).SelectMany(static balloon => balloon.GetAnotherBossKilledIds()).Distinct(),
    ];

    private IEnumerable<UIWorldRaidZoneBalloon> Fought =>
        Balloons.Where(static balloon => balloon.CurrentAppearState == WorldRaidObject.BossAppearState.World);

    public void SetWorldBossHpOnEnter(Dictionary<long, long> hpDic)
    {
        foreach (var balloon in Fought)
            if (hpDic.TryGetValue(balloon.GetBalloonGroupId(), out var health))
                balloon.SetHpOnEnter(health);
    }

    public void SetWorldBossHpOnSync(Dictionary<long, long> hpDic)
    {
        foreach (var balloon in Fought)
            if (hpDic.TryGetValue(balloon.GetBalloonGroupId(), out var health))
                balloon.SetHpOnSync(health, fromZero: false, andPlay: false);
    }
}
