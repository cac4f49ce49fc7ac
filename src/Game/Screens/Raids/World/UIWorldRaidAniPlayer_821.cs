/*
 * Plays the arrival and refresh animations of a raid place whose balloons are divided into
 * numbered groups. On a first visit Co_PlayOnEnterLobby waits for the location clip, whose events
 * call LocationAniEvent_PhaseGroup; that starts some balloons at once and stores the others, with
 * their event's time, for CoUIAniPlay_OnLocationAnimation to work off afterwards. On later visits
 * the clip runs alongside the ordinary pass, and phaseGroupPlayOnLocationAni makes its events do
 * nothing. SetBalloonUIPrevState has to run before a pass starts, on arrival and on refresh alike.
 */
using System.Collections;
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.Screens;

/// <summary>Balloons that an intro reveals together. Its event of that number names them.</summary>
public sealed class UIWorldRaidZoneBalloonPhaseGroup : Behaviour
{
    [Bind] public UIWorldRaidZoneBalloon[] balloons = [];

    /// <summary>
    /// Matched against the number an intro event passes. TimeOfEvent also takes that number as the
    /// event's place in the clip, counted from 1.
    /// </summary>
    public int index;

    public UIWorldRaidZone WorldRaidZone => GetComponentInParent<UIWorldRaidZone>()!;

    public IEnumerable<UIWorldRaidZoneBalloon> GetNeedPlayAnimationBalloons() => balloons.Where(static balloon => balloon.AniInfo.NeedPlay);
}

/// <summary>A place whose intro reveals the bosses group by group.</summary>
public sealed class UIWorldRaidAniPlayer_821 : UIWorldRaidAniPlayer
{
    private const string Create = "UIAni_WorldRaid_Center_Boss_Create_821", Revive = "UIAni_WorldRaid_Boss_Revive_821";
    private const int CentralGroup = 6;
    private const float Veil = 0.02f;

    [Bind] public UIWorldRaidZoneBalloonPhaseGroup[] PhaseGroups = [];

    private readonly List<UIWorldRaidZoneBalloon> phaseGroupAniPlayList = [], needHideBalloons = [];
    private readonly List<(float Time, List<UIWorldRaidZoneBalloon> Balloons)> phaseGroupWaitPlayList = [];
    private bool phaseGroupPlayOnLocationAni = true;

    public override IEnumerator Co_PlayOnEnterLobby(Action? callback)
    {
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            var isKnown = Seen.GetPlayedLocationAnimation();
            SetBalloonUIPrevState();
            lobby?.SetWorldBossHpOnEnter();
            phaseGroupPlayOnLocationAni = !isKnown;
            if (isKnown)
            {
                StartRoutine(PlayLocationAnimation());
            }
            else
            {
                // Nothing else empties these lists, so what an earlier intro left would be played
                // and hidden again.
                phaseGroupAniPlayList.Clear();
                phaseGroupWaitPlayList.Clear();
                needHideBalloons.Clear();
                yield return PlayLocationAnimation();
                yield return CoUIAniPlay_OnLocationAnimation();
                // Stored only when the whole intro has run, so one that is cut short plays again
                // at the next visit.
                Seen.SetPlayedLocationAnimation();
            }
            yield return CoPlayPass(!isKnown);
        }
        callback?.Invoke();
    }

    /// <summary>The balloon stands so already.</summary>
    protected override void ShowBefore(UIWorldRaidZoneBalloon balloon)
    {
    }

    public override void StartPlayOnRefresh(bool exceptCheck, Action? cb)
    {
        SetBalloonUIPrevState();
        lobby?.SetWorldBossHpOnSync();
        base.StartPlayOnRefresh(exceptCheck, cb);
    }

    /// <summary>At each visit.</summary>
    protected override IEnumerator PlayLocationAnimation()
    {
        if (LocationAnimation is not { Clip: AnimationClip clip } player)
            yield break;
        Utility.SampleAnimation(player, clip.Name, 0);
        yield return Utility.PlayAnimationYield(player, clip.Name, false, null);
    }

    /// <summary>Called by the intro.</summary>
    public void LocationAniEvent_PhaseGroup(int index)
    {
        if (!phaseGroupPlayOnLocationAni || Array.Find(PhaseGroups, group => group.index == index) is not UIWorldRaidZoneBalloonPhaseGroup group)
            return;
        var zone = group.WorldRaidZone;
        // The group is split into balloons to play now, to hold back and to hide, weighed against
        // all balloons of its zone.
        var list = CreatePlayList([.. group.balloons], zone.Balloons, zone.GetAnotherBossHideIdsByBossSpawn(), false);
        StartRoutine(PlayBalloonAnimation(list.Play));
        phaseGroupAniPlayList.AddRange(list.Play);
        if (list.Wait.Count > 0)
            phaseGroupWaitPlayList.Add((TimeOfEvent(index), list.Wait));
        needHideBalloons.AddRange(list.Hide);
    }

    /// <summary>
    /// Events are numbered from 1 and the list from 0, so number 3 reads events[2]. Without a clip,
    /// or with a number outside the list, the time is 0 and the balloons wait only until the clock
    /// has moved on.
    /// </summary>
    private float TimeOfEvent(int index) =>
        LocationAnimation?.Clip is { Events: var events } && index >= 1 && index <= events.Count ? events[index - 1].Time : 0;

    private IEnumerator CoUIAniPlay_OnLocationAnimation()
    {
        if (NeedPlayOpenEvent)
            yield return PlaySpecificeOpenEventAni();
        UIWorldRaidZoneBalloon[] waiting = [.. phaseGroupWaitPlayList.SelectMany(static held => held.Balloons)];
        // Held-back balloons are switched on together, a frame before the first of their clips can
        // start.
        foreach (var balloon in waiting)
            balloon.SceneObject.SetActive(true);
        if (waiting.Length > 0)
            yield return null;
        Hide(needHideBalloons);
        yield return CoPlayHeldBack();
        // The conditions are checked only now, after the clips, so a balloon that was switched off
        // meanwhile is left alone.
        foreach (var balloon in phaseGroupAniPlayList.Concat(waiting)
            .Where(static balloon => balloon is { IsPlayable: true, ActiveAndEnabled: true, AniInfo.NeedPlay: true }))
            balloon.SetUI();
    }

    /// <summary>Each list as long after the intro as its event came after the intro's beginning.</summary>
    private IEnumerator CoPlayHeldBack()
    {
        // Taken once for all lists: events at 1.2 and 2.0 seconds start their balloons about 1.2
        // and 2.0 seconds from here, not 1.2 and 3.2.
        var start = Time.UnscaledNow;
        foreach (var (time, balloons) in phaseGroupWaitPlayList)
        {
            while (Time.UnscaledNow - start <= time)
                yield return null;
            foreach (var balloon in balloons)
                balloon.PlayAni();
            yield return null;
        }
        // The clips may overlap, so they are waited for only when the last list has started.
        foreach (var balloon in phaseGroupWaitPlayList.SelectMany(static held => held.Balloons))
            yield return balloon.UIAni.Wait();
    }

    /// <summary>Each clip begins with what the balloon looked like before.</summary>
    private void SetBalloonUIPrevState()
    {
        foreach (var group in PhaseGroups)
        {
            // The cover goes on balloons without a clip too; the earlier look is only for those
            // that have one to play.
            foreach (var balloon in group.balloons)
                balloon.SetLightCover(true, Veil);
            foreach (var balloon in group.GetNeedPlayAnimationBalloons())
                SetPrevState(balloon, group.index == CentralGroup);
        }
    }

    private static void SetPrevState(UIWorldRaidZoneBalloon balloon, bool isCentral)
    {
        var clip = balloon.AniInfo.AniName;
        if (balloon.CurrentAppearState == BossAppearState.Ready)
            return;
        // A revived boss in group 6 gets the lock cover and the tag switches false, false, false,
        // true. In another group it gets no lock cover and false, false, true, true. A World boss
        // with a different clip gets true, false, false, false.
        var isRevived = balloon.CurrentAppearState == BossAppearState.World && clip == Revive;
        balloon.SetLockCoverOnOff(isRevived && isCentral);
        balloon.SetHpControllerOnOff(false, balloon.CurrentAppearState != BossAppearState.Scenario);
        switch (balloon.CurrentAppearState)
        {
            case BossAppearState.Clear:
                balloon.SetTagCollectionOnOff(false, true, false, true);
                break;
            case BossAppearState.Scenario:
                // The state is already Scenario, but the clip starts from the World tag, so that
                // tag is put in before the switches are set.
                balloon.SetTagCollection(BossAppearState.World);
                balloon.SetTagCollectionOnOff(clip != Create, false, false, true);
                break;
            default:
                balloon.SetTagCollectionOnOff(!isRevived, false, isRevived && !isCentral, isRevived);
                break;
        }
    }
}
