/*
 * Lists the stage's rewards section by section, always for the normal stage. Opening the popup
 * turns each entry of the stage's reward table into one row of data, and the scroll list hands
 * that row to a unit, which fills its label and its reward cards.
 */
namespace Zorv.Screens;

/// <summary>What the streets pay, by how far one comes.</summary>
public sealed class UIPopup_MiniGameShootingStageReward : UIBase
{
    [Bind] public UIMiniGameShootingRewardList RewardList = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        RewardList.ClearItems();
        // A stage that isn't found leaves the list empty, since the old rows are already cleared.
        if (MiniGameShootingData.Load().TryGetShootingStageInfo(ConstData.MiniGameShootingData.NormalStageId, out var stage))
            RewardList.AddItems(stage.RewardsBySection.Select(static pair => new MiniGameShootingRewardUIInfo(pair.Key, pair.Value)));
        RewardList.ResetScroll();
    }

    /// <summary>
    /// Only the reading of Season counts here; its value is dropped.
    /// </summary>
    public override void SampleLoading() => _ = ShootingSample.Season;
}

/// <summary>Section 0 stands for the whole stage.</summary>
public sealed record MiniGameShootingRewardUIInfo(long Section, List<ParcelInfo> RewardInfo);

public sealed class UIMiniGameShootingRewardList : ScrollViewController<MiniGameShootingRewardUIInfo>;

public sealed class UIMiniGameShootingStageReward_Unit : ScrollViewElement<MiniGameShootingRewardUIInfo>
{
    [Bind] public Label SectionLabel = null!;
    [Bind] public Grid RewardGrid = null!;
    [Bind] public UISmallParcelCard ParcelPref = null!;

    private readonly List<UISmallParcelCard> parcels = [];

    public override void SetData(MiniGameShootingRewardUIInfo item)
    {
        SectionLabel.Text = UIService.SetMiniGameShootingSectionName(item.Section);
        // Cards are added only when a row needs more than it has, and are kept for the next data.
        // After five rewards, a row with three hides the last two.
        while (parcels.Count < item.RewardInfo.Count)
            parcels.Add(Utility.InstanceWithTemplate(ParcelPref, RewardGrid.Transform));
        for (var i = 0; i < parcels.Count; i++)
        {
            parcels[i].SceneObject.SetActive(i < item.RewardInfo.Count);
            if (i < item.RewardInfo.Count)
                parcels[i].Init(item.RewardInfo[i], RewardTag.Default);
        }
        RewardGrid.Reposition();
    }
}
