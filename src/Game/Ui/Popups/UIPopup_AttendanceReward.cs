/*
 * Fills a fixed set of reward cells from a list and picks the title by where the reward came from.
 * `SetRewards` hands each parcel to a `ClanAttendanceRewardParcel`, which draws its card and
 * amount. The grid is laid out in `OnOpened`, so the rewards have to be set before the popup
 * opens.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>What coming by has brought: to the club, or on a day of a countdown.</summary>
public sealed class UIPopup_AttendanceReward : UIBase
{
    private const string clanAttendanceRewardLocalizeKey = "UI_ClanLobby_Popup_AttendanceReward_Title";
    private const string countdownAttendanceRewardLocalizeKey = "UI_Countdown_Popup_AttendanceReward_Title";

    [Bind] public Label title = null!;
    [Bind] public Grid grid = null!;

    private ClanAttendanceRewardParcel[] rewardParcelList = [];

    /// <summary>Shows as many as there are places for.</summary>
    public void SetRewards(IEnumerable<ParcelInfo> rewards, bool isClanReward)
    {
        // The cells are looked up on the first call and kept. Inactive ones are included, or a
        // cell that starts hidden could not be used later.
        if (rewardParcelList.Length == 0)
            rewardParcelList = [.. grid.GetComponentsInChildren<ClanAttendanceRewardParcel>(includeInactive: true)];
        ParcelInfo[] given = [.. rewards];
        // The loop runs over the cells, not the rewards: with five cells and three rewards the
        // last two are hidden, and with seven rewards the last two are dropped.
        for (var i = 0; i < rewardParcelList.Length; i++)
        {
            if (i < given.Length)
                rewardParcelList[i].SetData(given[i]);
            rewardParcelList[i].SceneObject.SetActive(i < given.Length);
        }
        title.Text = ScreenLooks.Localize(isClanReward ? clanAttendanceRewardLocalizeKey : countdownAttendanceRewardLocalizeKey);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        grid.Reposition();
    }

    public override void Sample() =>
        SetRewards([new(ParcelType.Currency, 3, 50), new(ParcelType.Item, 10, 10), new(ParcelType.Currency, 1, 1000000)], false);
}

public sealed class ClanAttendanceRewardParcel : Behaviour
{
    [Bind] public Label count = null!;
    [Bind] public UINonEquipmentCard parcelCard = null!;

    public void SetData(ParcelInfo reward)
    {
        // The amount stands below the card.
        parcelCard.SetUI(reward.Key.Type, reward.Key.Id, 0, RewardTag.Default, false);
        // The invariant culture fixes the group separator: 1000000 reads "x1,000,000" in every
        // language.
        count.Text = string.Create(CultureInfo.InvariantCulture, $"x{reward.Amount:N0}");
    }
}
