/*
 * Shows what follows an arena fight: a new record with its rewards, the rest until the next fight,
 * and the outcome of a skipped fight. Each popup reads the account's shared ArenaObject as it
 * opens, so the server's answer has to be synced there first. The record and skip popups fetch
 * their part with a Take method, which takes it out of the account, so UIArena doesn't queue the
 * same result on a later visit.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The best place of the season, or ever, and what it brings.</summary>
public sealed class UIPopup_ArenaNewRecord : UIBase
{
    public enum ArenaRecordType
    {
        Season = 0,
        AllTime = 1,
    }

    [Bind] public Grid grid = null!;
    [Bind] public Picture rankImage = null!;
    [Bind] public Label currentRankLabel = null!, prevRankLabel = null!, titleLabel = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public UISmallParcelCard[] parcelCards = [];

    /// <summary>
    /// Has to be set before OnOpened runs, which decides by it whose rewards are taken and which
    /// earlier record is shown.
    /// </summary>
    public ArenaRecordType RecordType { get; set; }

    private static ArenaObject Arena => ZorvAccount.Instance.ArenaObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnBack);
    }

    /// <summary>Both kinds show the season's record: that is the place that was just won.</summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var isSeason = RecordType == ArenaRecordType.Season;
        // Missing rewards become an empty list, so the loop below hides the cards instead of
        // failing.
        var rewards = (isSeason ? Arena.TakeSeasonRewards() : Arena.TakeAllTimeRewards())?.DisplaySequence ?? [];
        prevRankLabel.Text = ScreenLooks.Localize("Arena_RecordPopup_RankUnit", isSeason ? Arena.PrevSeasonRecord : Arena.PrevAllTimeRecord);
        currentRankLabel.Text = ScreenLooks.Localize("Arena_RecordPopup_RankUnit", Arena.SeasonRecord);
        titleLabel.Text = ScreenLooks.Localize(isSeason ? "Arena_Reward_SeasonRecord" : "Arena_Reward_NewRecord");
        ArenaTexts.ShowRankIcon(rankImage, Arena.Rank);
        for (var i = 0; i < parcelCards.Length; i++)
        {
            // Cards beyond the rewards are switched off: with one reward only card 0 stays,
            // whatever an earlier opening had shown.
            parcelCards[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                parcelCards[i].Init(rewards[i], RewardTag.Default);
        }
        grid.Enabled = true;
    }

    public override void Sample() => ArenaSamples.FillResult();
}

/// <summary>The team rests after a fight.</summary>
public sealed class UIPopup_ArenaPlaywait : UIBase
{
    [Bind] public Label timeLabel = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        StartRoutine(CoCount());
    }

    private IEnumerator CoCount()
    {
        // No count of seconds left is -1, so the first pass writes the label.
        long shown = -1;
        // The deadline is read anew on each pass, so a time synced while the popup is open is
        // followed.
        while (ZorvAccount.Instance.ArenaObject.BattleEnterActiveTime - ServerClock.Now is var left && left > TimeSpan.Zero)
        {
            // The loop runs every frame, but the text is built only when the whole second changes:
            // 24.9 and 24.1 seconds both stand as "00:24".
            if ((long)left.TotalSeconds is var seconds && seconds != shown)
                timeLabel.Text = $"{left.Minutes:D2}:{left.Seconds:D2}";
            shown = seconds;
            yield return null;
        }
        // Reached at once, without any countdown, when the time is already over on opening.
        timeLabel.Text = "--:--";
    }

    public override void Sample() => ArenaSamples.Fill();
}

/// <summary>How a fight went that passed unseen.</summary>
public sealed class UIPopup_ArenaSkipResult : UIBase
{
    [Bind] public SceneObject WinRoot = null!, LoseRoot = null!;
    [Bind] public List<Picture> MapTextures = [];
    [Bind] public SceneObject RewardRootWidget = null!;
    [Bind] public UISmallParcelList RewardList = null!;
    [Bind] public ZorvButton confirmButton = null!;

    private static ArenaObject Arena => ZorvAccount.Instance.ArenaObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnBack);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var summary = Arena.TakeBattle()?.BattleSummary;
        WinRoot.SetActive(summary is { IsPlayerWin: true });
        // The exact opposite of the test above, so one root shows and the other doesn't. Without a
        // summary it is the losing one.
        LoseRoot.SetActive(summary is not { IsPlayerWin: true });
        // Without a summary map 0 is looked up. An empty row then gives the pictures null instead
        // of a path.
        var map = DataManager.Need<ArenaData>().GetArenaMapExcel(summary?.ArenaSummary?.ArenaMapId ?? 0);
        foreach (var picture in MapTextures)
            UIService.SetArenaMapTexture(picture, map.IsEmpty ? null : map.ImagePath);
        RewardList.ClearItems();
        // Unlike the battle, the parcels are only read here and stay in the account.
        RewardRootWidget.SetActive(Arena.ParcelResult != null);
        if (Arena.ParcelResult != null)
            RewardList.SetList(UIService.ParcelResultDBToParcelInfos(Arena.ParcelResult));
    }

    public override void Sample() => ArenaSamples.FillResult();
}
