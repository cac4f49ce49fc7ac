/*
 * Plays the clips of raid bosses in the lobby, on entering or on a later refresh. Both ways go
 * through Begin, which lets only one pass run. A pass sorts the balloons into lists, plays the
 * first, then an opening event if one is due, removes the leaving balloons, plays those that
 * waited, and sets the shown ones floating. The lobby has to be set first, as the zones come from
 * it; without it a pass finds no balloons.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Which balloons play now, which wait for a boss before them, and which leave.</summary>
public sealed record WorldRaidPlayList(List<UIWorldRaidZoneBalloon> Play, List<UIWorldRaidZoneBalloon> Wait, List<UIWorldRaidZoneBalloon> Hide);

/// <summary>Shows what has changed at the season's place since the player was last there, one boss after another.</summary>
public class UIWorldRaidAniPlayer : Behaviour
{
    [Bind(Optional = true)] public ClipPlayer? LocationAnimation;

    private Routine? pass;

    public UIWorldRaidLobby? lobby { get; set; }

    /// <summary>With the next pass.</summary>
    public bool NeedPlayOpenEvent { get; private set; }

    protected static WorldRaidSaveData Seen => ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>();

    protected List<UIWorldRaidZone> Zones => [.. (lobby?.WorldRaidZones ?? []).Where(static zone => zone.IsZoneOpened)];

    /// <summary>
    /// Evaluated when enumerated, so after a pass it leaves out the balloons which that pass has
    /// hidden.
    /// </summary>
    private IEnumerable<UIWorldRaidZoneBalloon> Shown => Zones.SelectMany(static zone => zone.Balloons)
        .Where(static balloon => balloon.IsPlayable && balloon.ActiveAndEnabled);

    public void StartPlayOnEnterLobby(Action? cb) => Begin(Co_PlayOnEnterLobby(cb));

    /// <summary>Of two passes the newer one goes on.</summary>
    private void Begin(IEnumerator routine)
    {
        // The callback comes at the end of a pass, so one that is stopped here never calls it.
        StopRoutine(pass);
        pass = StartRoutine(routine);
    }

    public virtual IEnumerator Co_PlayOnEnterLobby(Action? callback)
    {
        // Covers the location clip and the whole pass, and ends before the callback, which
        // therefore runs without this hold on the input.
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            lobby?.SetWorldBossHpOnEnter();
            yield return PlayLocationAnimation();
            yield return CoPlayPass(false);
        }
        callback?.Invoke();
    }

    /// <summary>The player goes on meanwhile, and may be in a popup above.</summary>
    public virtual void StartPlayOnRefresh(bool exceptCheck, Action? cb) => Begin(CoRefresh(exceptCheck, cb));

    private IEnumerator CoRefresh(bool exceptCheck, Action? cb)
    {
        yield return CoPlayPass(exceptCheck);
        cb?.Invoke();
    }

    /// <summary>Once a season; afterwards the place stands as the clip has left it.</summary>
    protected virtual IEnumerator PlayLocationAnimation()
    {
        // Without a clip nothing is marked as played.
        if (LocationAnimation is not { Clip: AnimationClip clip } player)
            yield break;
        if (Seen.GetPlayedLocationAnimation())
        {
            Utility.SampleAnimation(player, clip.Name, 1);
            yield break;
        }
        // Marked before the clip starts, so leaving halfway through doesn't bring it back next
        // time.
        Seen.SetPlayedLocationAnimation();
        Utility.SampleAnimation(player, clip.Name, 0);
        yield return Utility.PlayAnimationYield(player, clip.Name, false, null);
    }

    protected IEnumerator CoPlayPass(bool exceptCheck)
    {
        // Kept in a local because the property builds a new list on each read; balloons and hide
        // ids then come from the same zones.
        var zones = Zones;
        yield return CoUIAniPlay([.. zones.SelectMany(static zone => zone.Balloons)],
            [.. zones.SelectMany(static zone => zone.GetAnotherBossHideIdsByBossSpawn())], exceptCheck);
        foreach (var balloon in Shown)
            balloon.StartFloatingTween();
    }

    protected virtual IEnumerator CoUIAniPlay(List<UIWorldRaidZoneBalloon> balloons, List<long> needHideIds, bool exceptCheck)
    {
        var list = CreatePlayList(balloons, balloons, needHideIds, exceptCheck);
        // Waiting balloons are stripped as well, so that they don't show their final state before
        // their turn.
        foreach (var balloon in list.Play.Concat(list.Wait))
            ShowBefore(balloon);
        // If none of the leaving balloons has a clip to play, they go at once. Otherwise they stay
        // until the first list has played and are hidden further down.
        if (!list.Hide.Exists(static balloon => balloon.AniInfo.NeedPlay))
            Hide(list.Hide);
        yield return PlayBalloonAnimation(list.Play);
        // CheckOpenedBossIsSpecificBoss sets this flag only if the lobby has both the event's
        // object and its animation, which the event routine uses without testing them again.
        if (NeedPlayOpenEvent)
            yield return PlaySpecificeOpenEventAni();
        foreach (var balloon in list.Wait)
            balloon.SceneObject.SetActive(true);
        // Gives the balloons just switched on one frame before their clips are started.
        if (list.Wait.Count > 0)
            yield return null;
        Hide(list.Hide);
        yield return PlayBalloonAnimation(list.Wait);
        // Puts back the covers, health and tags that ShowBefore took away, for balloons that had
        // something to play and are still there.
        foreach (var balloon in balloons.Where(static balloon => balloon is { IsPlayable: true, ActiveAndEnabled: true, AniInfo.NeedPlay: true }))
            balloon.SetUI();
    }

    /// <summary>What the balloon's clip begins with.</summary>
    protected virtual void ShowBefore(UIWorldRaidZoneBalloon balloon)
    {
        balloon.SetLockCoverOnOff(false);
        balloon.SetHpControllerOnOff(false, false);
        balloon.SetTagCollectionOnOff(false, false, false, false);
    }

    protected static void Hide(IEnumerable<UIWorldRaidZoneBalloon> balloons)
    {
        foreach (var balloon in balloons)
            balloon.SceneObject.SetActive(false);
    }

    public static WorldRaidPlayList CreatePlayList(List<UIWorldRaidZoneBalloon> aniCheckBalloons, List<UIWorldRaidZoneBalloon> allBalloons,
        List<long> needHideIds, bool exceptCheck)
    {
        var list = new WorldRaidPlayList([], [], []);
        // With exceptCheck, the excepted balloons are passed over entirely: they enter no list,
        // not even Hide, and aren't redrawn.
        foreach (var balloon in aniCheckBalloons.Where(balloon => !exceptCheck || !balloon.ExceptFromZoneUIAniPlay))
        {
            var leaves = needHideIds.Contains(balloon.GetBalloonGroupId());
            if (leaves)
                list.Hide.Add(balloon);
            // The order of the cases matters. A balloon without a clip is only redrawn, even if it
            // leaves. One that leaves with a clip is in both Hide and Play, so it plays before it
            // goes. A Ready one that is hidden before its spawn is added to a throwaway list, and
            // so ends up in none of the three. The rest wait only if WaitsFor finds a reason among
            // all the balloons.
            if (!balloon.AniInfo.HasClip)
                balloon.SetUI();
            else if (leaves)
                list.Play.Add(balloon);
            else if (balloon.CurrentAppearState == WorldRaidObject.BossAppearState.Ready)
                (balloon.IsHideBeforeSpawn() ? [] : list.Play).Add(balloon);
            else
                (balloon.WaitsFor(allBalloons) ? list.Wait : list.Play).Add(balloon);
        }
        return list;
    }

    /// <summary>In the order of their groups, each a little after the one before it.</summary>
    protected static IEnumerator PlayBalloonAnimation(List<UIWorldRaidZoneBalloon> playList)
    {
        // Sorts the caller's own list in place.
        playList.Sort(static (one, other) => one.GetBalloonGroupId().CompareTo(other.GetBalloonGroupId()));
        // From milliseconds to seconds; the float divisor keeps the fraction, so 250 would give
        // 0.25.
        var pause = ConstData.CombatData.WorldRaidBossParcelReactionDelay / 1000f;
        foreach (var (i, balloon) in playList.Index())
        {
            // No pause before the first, so three balloons have two pauses between them.
            if (i > 0)
                yield return new WaitRealSeconds(pause);
            balloon.PlayAni();
        }
        // The clips overlap, so waiting starts only when all have begun, and ends no sooner than
        // the longest of them.
        foreach (var balloon in playList)
            yield return balloon.UIAni.Wait();
    }

    // A boss whose coming is celebrated.

    public void CheckOpenedBossIsSpecificBoss() => NeedPlayOpenEvent = lobby is { OpenEventObject: not null, OpenEventAnimation: not null };

    protected IEnumerator PlaySpecificeOpenEventAni()
    {
        // Cleared before anything can end the routine, so one request never plays the event twice.
        NeedPlayOpenEvent = false;
        if (lobby == null)
            yield break;
        // Held until the routine ends, so input stays blocked until the event's object is off
        // again.
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        lobby.OpenEventObject.SetActive(true);
        if (lobby.OpenEventAnimation.Clip is AnimationClip clip)
            yield return Utility.PlayAnimationYield(lobby.OpenEventAnimation, clip.Name, false, null);
        lobby.OpenEventObject.SetActive(false);
    }
}
