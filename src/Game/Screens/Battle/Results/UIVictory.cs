/*
 * Leads the victory screen from loading to the moment the player may go on. Co_Loading settles the
 * content type, time, captions and cards and asks for the field's timeline. OnOpened keeps the old
 * account values, then reports the battle through TellServer or takes a stored result, and EndWait
 * frees the buttons. Rewards and rank are kept in fields for the popup queue. The old values have
 * to be taken before the answer is applied, or the gains would show as nothing.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>After a victory: time, experience and rewards, over the field on which the team celebrates.</summary>
public sealed partial class UIVictory : UIBattleEnd<UIVictory.PopupType>
{
    public enum PopupType
    {
        None,
        Rank,
        StageClear,
        LevelUp,
        StageMission,
        Reward,
        EventResult,
        Max,
        ClearScenario,
    }

    [Bind] public Label timeLabel = null!;
    [Bind] public SceneObject timeObject = null!;
    [Bind] public Label raidTimeLabel = null!;
    [Bind] public SceneObject raidTimeObject = null!;
    [Bind] public Label giftCountLabel = null!;
    [Bind] public SceneObject giftCountObject = null!;
    [Bind] public AccountLevelExpIndicator playerInfo = null!;
    [Bind] public UIVictoryCharacterInfo[] battleCharacterInfo = [];
    [Bind] public UIVictoryCharacterInfo[] supportCharacterInfo = [];
    [Bind] public Panel backPanel = null!;
    [Bind] public UIOpenedContents opened = null!;

    /// <summary>
    /// Set while loading, from the battle type and the stage; it decides which popups are queued
    /// and which buttons return.
    /// </summary>
    private ContentType stageContentType;
    /// <summary>
    /// Stays 0, which the rank popup shows as C, until TakeAnswer stores the answer's rank.
    /// </summary>
    private long tacticRank;
    /// <summary>
    /// Used once: CoShowRewards sets it to null before the introductions, and closing the screen
    /// drops what is left.
    /// </summary>
    private List<RewardConfirmData>? rewardConfirmDatas;
    /// <summary>
    /// The first flag holds back CoSkip until the result is in. The second shortens the opening and
    /// suppresses most popups.
    /// </summary>
    private bool isNetworkResponseRecieved, isSkipShowVictory;

    /// <summary>
    /// World raids are not among these types; time, caption, timeline and rewards each have a
    /// separate branch for them.
    /// </summary>
    private static bool IsRaid(BattleTypes type) =>
        type is BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.PracticeRaid or BattleTypes.EliminateRaid;

    // Asked for by the banner.

    public void SkipOpenAnimation() => isSkipShowVictory = true;

    public void SkipToShowResult() => StartRoutine(CoSkip());

    private IEnumerator CoSkip()
    {
        // Before the result is in, rewardParcels is not filled yet, and the choice below would be
        // made too early.
        yield return new WaitUntil(() => isNetworkResponseRecieved);
        if (HasRewards)
            OnClickShowResult();
        else
            // The victory itself is all there is to see, until the player goes on.
            isSkipShowVictory = false;
    }

    protected override void OnDisable()
    {
        // Reset here so that the next showing plays in full unless it is asked to skip again.
        isSkipShowVictory = false;
        base.OnDisable();
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        BeginShowing();
        if (Summary is not BattleSummary summary)
            yield break;
        // If no clip bears the name for this battle type, the player keeps the clip it has.
        if (ChangeUIAni is ClipPlayer player && player != null)
            player.Clip = player.Clips.FirstOrDefault(clip => clip.Name == ClipOf(BattleType)) ?? player.Clip;
        stageContentType = ContentOf(summary.BattleType);
        ShowTime(summary);
        ShowScoreCaption(summary);
        // A first filling from the summary. PlayTimeline may fill the same slots again once the
        // field's scene is there.
        FillSlots(summary, null);
        PlayTimeline(summary);
        yield return Look(1);
    }

    private static string ClipOf(BattleTypes type) => type switch
    {
        BattleTypes.TimeAttack => "UIAni_End_Complete_TimeAttack",
        BattleTypes.WorldRaid => "UIAni_End_Complete_WorldRaid",
        BattleTypes.SingleRaid or BattleTypes.EliminateRaid => "UIAni_End_Complete_Raid",
        _ => "UIAni_End_Complete",
    };

    /// <summary>
    /// For adventure and event battles the type cannot tell a main stage from a sub stage, so the
    /// stage's own info decides, and without it CampaignMainStage is assumed. Types not named here
    /// yield None, which has neither a rank nor star goals.
    /// </summary>
    private static ContentType ContentOf(BattleTypes type) => type switch
    {
        BattleTypes.Adventure or BattleTypes.EventContent or BattleTypes.TutorialAdventure => StageInfo?.ContentType
            ?? ContentType.CampaignMainStage,
        BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC or BattleTypes.WeekDungeonBlood
            or BattleTypes.WeekDungeonFindGift => ContentType.WeekDungeon,
        BattleTypes.TimeAttack => ContentType.TimeAttackDungeon,
        BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB or BattleTypes.SchoolDungeonC => ContentType.SchoolDungeon,
        BattleTypes.Conquest => ContentType.Conquest,
        _ => ContentType.None,
    };

    private void ShowTime(BattleSummary summary)
    {
        // The battle type alone is not enough: the dungeon's row must exist and be of the FindGift
        // type too, otherwise the time is shown.
        var isHunt = summary.BattleType == BattleTypes.WeekDungeonFindGift
            && DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(summary.StageId, out var row)
            && row.WeekDungeonType == WeekDungeonType.FindGift;
        var isExact = IsRaid(summary.BattleType) || summary.BattleType is BattleTypes.TimeAttack or BattleTypes.WorldRaid;
        // Exactly one of the three objects is active, and the gift count goes before both times.
        // The labels are written regardless, since the hidden ones are not seen.
        giftCountObject.SetActive(isHunt);
        timeObject.SetActive(!isHunt && !isExact);
        raidTimeObject.SetActive(!isHunt && isExact);
        giftCountLabel.Text = summary.FindGiftClearText;
        raidTimeLabel.Text = UIService.ExactBattleTime(summary.EndTime);
        timeLabel.Text = UIService.BattleTime(summary.EndTime);
    }

    /// <summary>The field's own scene after a victory, if it has one; its places are then those of the cards.</summary>
    private void PlayTimeline(BattleSummary summary)
    {
        var path = summary.BattleType switch
        {
            _ when IsRaid(summary.BattleType) =>
                DataManager.Need<RaidData>().GetStage(summary.BattleType, summary.StageId)?.VictoryTimelinePath,
            BattleTypes.WorldRaid => DataManager.Need<WorldRaidData>().TryGetStage(summary.StageId, out var stage)
                ? stage.VictoryTimelinePath : null,
            _ => ConstData.CombatData.VictoryTimelinePath,
        };
        // Without a timeline the cards filled from the summary remain as they are.
        if (string.IsNullOrEmpty(path))
            return;
        MessagingSystem.Instance.TriggerMessage(new VictoryTimelineMessage(path, false, false, director =>
        {
            // The scene may arrive after this screen is gone or has moved on to another battle;
            // its actors must not overwrite those cards.
            if (this == null || Summary != summary)
                return;
            FillSlots(summary, director);
            GraphicsManager.Instance.ChangeMostNarrowAspectRatio(ScreenService.MostNarrowAspectRatioDefault);
        }, null));
    }

    private void FillSlots(BattleSummary summary, TimelineDirector? director)
    {
        var team = summary.Group01Summary;
        // Sorted by entity index, so that the cards follow the actors' places in the scene.
        // Without a director the list is empty.
        var visuals = director == null ? [] : director.GetComponentsInChildren<TimelineActor>(includeInactive: true)
            .Where(static actor => TimelineService.IsMain((int)actor.EntityIndex)).OrderBy(static actor => actor.EntityIndex)
            .Select(static actor => actor.EntityVisual).OfType<CharacterVisual>().Where(static visual => visual != null).ToArray();
        foreach (var visual in visuals)
            if (visual.GetComponent<DynamicCharacter>() is DynamicCharacter bones && bones != null)
                bones.SkipCalculation(int.MaxValue);
        // Actors decide the main cards when there are some, and those without a Character are left
        // out. Otherwise the summary's heroes are used. Supporters come from the summary in both
        // cases.
        var main = visuals.Length > 0
            ? visuals.Where(static visual => visual.Character != null)
            .Select(static visual => (visual.Character!.ServerId, visual.Character.CharacterId))
            : (team?.Heroes ?? []).Select(static hero => (hero.ServerId, hero.HeroId));
        Fill(battleCharacterInfo, main, true);
        Fill(supportCharacterInfo, (team?.Supporters ?? []).Select(static hero => (hero.ServerId, hero.HeroId)), false);

        void Fill(UIVictoryCharacterInfo[] slots, IEnumerable<(long ServerId, long CharacterId)> members, bool isMain)
        {
            var all = members.ToArray();
            // Members beyond the last slot are dropped, and slots beyond the last member are
            // emptied: four members in six slots leave two empty.
            for (var i = 0; i < slots.Length; i++)
                if (i < all.Length)
                    slots[i].Initialize(all[i].ServerId, all[i].CharacterId, summary, isMain);
                else
                    slots[i].SetEmpty();
        }
    }

    public override IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        // Closing, an opening that is not skipped and a missing clip all take the normal way.
        if (close || !isSkipShowVictory || ChangeUIAni is not { Clip: AnimationClip clip } player)
        {
            yield return base.CoOpenAnimation(close, endAction, isBack);
            yield break;
        }
        // The base animation does not run on this path, so the end flag, the input layer and
        // endAction have to be seen to here. Without them the screen would look open but its
        // caller would not be told.
        Utility.SampleAnimation(player, clip.Name, 1);
        IsAnimationEnd = true;
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        endAction?.Invoke();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Holds for the return just below: without a summary no result is asked for, and CoSkip
        // must not wait for one. With a summary it is set back to false before the report.
        isNetworkResponseRecieved = true;
        TaskManager.Instance.GetTask<TutorialTask>()?.ModerateGraphicsConfig();
        if (Summary is not BattleSummary summary)
            return;
        // As it was before the answer.
        playerInfo.SetData(ZorvAccount.Instance.AccountInfo, summary.BattleType, summary.StageId, 1);
        isNetworkResponseRecieved = false;
        opened.Remember();
        // Both buttons stay locked until EndWait, so the popup queue cannot be built from rewards
        // that have not come yet.
        showResultButton.isColliderEnabled = false;
        summaryButton.isColliderEnabled = false;
        // What a story's enemy says when she is beaten comes before all else.
        if (StageInfo?.ContentType == ContentType.StoryStrategyStage)
            CampaignTask.Tell(CampaignTask.ActivatedTask?.GetClearScenarioGroupIds(), () => TellResult(summary.BattleType));
        else
            TellResult(summary.BattleType);
        // A skipped opening has no spoken line.
        if (!isSkipShowVictory)
            UIOperator.Say(OperatorOf(summary.BattleType));
    }

    private void TellResult(BattleTypes type)
    {
        // When TellServer returns true, the rest is left to it and to the EndWait it was given.
        // When it returns false, the result is taken from the account's objects, and EndWait is
        // called here instead.
        if (TellServer(EndWait))
            return;
        TakeStoredResult(type);
        ShowGains();
        EndWait();
    }

    /// <summary>Granted or refused: the player goes on.</summary>
    private void EndWait()
    {
        isNetworkResponseRecieved = true;
        showResultButton.isColliderEnabled = true;
        summaryButton.isColliderEnabled = true;
    }

    /// <summary>
    /// The content type is tried first. Adventure, event and arena battles are then told by battle
    /// type, because their content is the stage's own or None.
    /// </summary>
    private static OperatorCondition OperatorOf(BattleTypes type) => ContentOf(type) switch
    {
        ContentType.WeekDungeon => OperatorCondition.WeekDungeonCombatVictory,
        ContentType.SchoolDungeon => OperatorCondition.SchoolDungeonCombatVictory,
        ContentType.TimeAttackDungeon => OperatorCondition.TimeAttackDungeonVictory,
        _ when type is BattleTypes.Adventure or BattleTypes.EventContent => OperatorCondition.AdventureCombatVictory,
        _ when type == BattleTypes.Arena => OperatorCondition.ArenaCombatVictory,
        _ => OperatorCondition.None,
    };

    private protected override void TakeAnswer(BattleResultAnswer answer)
    {
        if (BattleType == BattleTypes.TutorialAdventure && TaskManager.Instance.GetTask<TutorialTask>() is TutorialTask tutorials)
            tutorials.TutorialStartID = 0;
        // Replaces the dictionary as a whole. The queue reads it later to find rewards and the
        // sign of a first victory.
        rewardParcels = answer.Rewards;
        rewardConfirmDatas = answer.Confirmations;
        tacticRank = answer.Rank;
        ShowGains();
    }

    /// <summary>
    /// Relies on SetData and Initialize having kept the old values. Empty slots need no check,
    /// since UpdateCharTag ignores a slot without a character.
    /// </summary>
    private void ShowGains()
    {
        playerInfo.Play();
        foreach (var slot in battleCharacterInfo.Concat(supportCharacterInfo))
            slot.UpdateCharTag();
    }

    /// <summary>A raid's boss may have a story for the first that beats him.</summary>
    private protected override void GoOn(BattleTypes type, long stageId, Action arrive)
    {
        // On each way arrive has to be passed on or called, or the player would not get any
        // further. Here the world raid's scenario call receives it and this method does not call
        // it again.
        if (type == BattleTypes.WorldRaid && ZorvAccount.Instance.WorldRaidObject.FindSeason() is WorldRaidSeasonInfo season)
        {
            if (WorldRaidObject.TryPlayStageClearScenario(season.SeasonId, stageId, arrive))
                UIManager.Instance.Close<UILoading>();
            return;
        }
        // Battles that are not raids, and raid stages without data, use key 0. If no scenario
        // starts, arrive is called directly; if one does, it is handed arrive and the loading
        // screen is closed.
        var key = IsRaid(type) ? DataManager.Need<RaidData>().GetStage(type, stageId)?.ClearScenarioKey ?? 0 : 0;
        if (ZorvAccount.Instance.ScenarioHistory.TryShowContentsScenario(key, arrive))
            UIManager.Instance.Close<UILoading>();
        else
            arrive();
    }

    public override void OnClosed()
    {
        rewardConfirmDatas = null;
        base.OnClosed();
    }

    public override void SampleOpened() => opened.Show(GameSetting.Language == Language.Jp
        ? ["ショップが開店しました。トモが待っています。", "戦闘の速さを変えられるようになりました。"]
        : ["상점이 문을 열었습니다. 토모가 기다리고 있어요.", "전투 속도를 바꿀 수 있습니다."]);

    public override void Sample()
    {
        timeLabel.Text = "01:12";
        foreach (var unused in new[] { raidTimeObject, giftCountObject })
            unused.SetActive(false);
        var students = new long[] { 10001, 10003, 10004, 10006, 10009,
            10010 }.Select(static (id, i) => new CharacterObject(CharacterDBFactory.Create(id)) { }).ToArray();
        for (var i = 0; i < battleCharacterInfo.Length; i++)
            battleCharacterInfo[i].Initialize(students[i]);
        // The last two of the six students stand in as supporters, so the sample has room for at
        // most two support slots and six main ones.
        for (var i = 0; i < supportCharacterInfo.Length; i++)
            supportCharacterInfo[i].Initialize(students[4 + i]);
        playerInfo.SetData(new AccountInfo { Nickname = "Sensei", Level = 12, Exp = 60 }, 10, 0);
    }
}
