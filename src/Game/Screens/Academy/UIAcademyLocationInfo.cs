/*
 * Shows ranks: that of one place, what the ranks of all places together bring, and the moment a
 * place rises. UIAcademyLocationInfo has a SetData for academy places and one for event places;
 * both work out rank, top rank and needed points and leave the drawing to Show. The popup's list
 * holds one row for each rank sum of the ticket table, and each row works out its own gain.
 * UIAcademyLocationRankUp only stores what SetData gives it and draws it on opening, so SetData
 * has to come first.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How far a place has come, and what it gives.</summary>
public sealed class UIAcademyLocationInfo : Behaviour
{
    [Bind] public Label locationRankLabel = null!;
    [Bind] public Label locationNameLabel = null!;
    [Bind] public Slider expSlider = null!;
    [Bind] public Label expLabel = null!;
    [Bind] public SceneObject maxGuageRoot = null!;
    [Bind] public UISmallParcelCard parcelCard = null!;

    /// <summary>
    /// The points needed are looked up by the rank the place has now, and at the top rank Show
    /// ignores them.
    /// </summary>
    public void SetData(AcademyLocationData place)
    {
        var data = DataManager.Need<AcademyData>();
        var school = ZorvAccount.Instance.AcademyInfo;
        var rank = school.GetLocationRank(place.Id);
        Show(rank, place.LocalizeEtcId, place.RewardParcel, rank == data.GetLocationMaxLevel(), school.GetLocationExp(place.Id),
            data.GetRequiredExpToLevelUp(rank));
    }

    /// <summary>Each zone of an event's place opens at a rank and tells what the next one takes.</summary>
    public void SetData(EventContentLocationData place, EventContentLocationDB record)
    {
        // Max throws on an empty list, hence the 0. With zones at ranks 1, 2 and 4 the top is 4; a
        // record at rank 3 finds no zone, so the needed points are null and the bar stays empty.
        var highest = place.Zones.Count == 0 ? 0 : place.Zones.Max(static zone => zone.LocationRank);
        Show(record.Rank, place.LocalizeEtcId, place.RewardParcel, record.Rank == highest, record.Exp,
            place.Zones.Find(zone => zone.LocationRank == record.Rank)?.EventPointForLocationRank);
    }

    private void Show(long rank, uint name, ParcelInfo? reward, bool isMost, long exp, long? needed)
    {
        locationRankLabel.Text = ScreenLooks.Localize("UI_Academy_Location_Rank", rank);
        locationNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(name);
        maxGuageRoot.SetActive(isMost);
        // False for null and for 0 as well, so the division below has a divisor above zero.
        var isRising = !isMost && needed > 0;
        // The cast keeps the fraction: 30 of 120 gives 0.25 and the label 30/120. At the top rank
        // the bar is empty and the label blank.
        expSlider.Value = isRising ? (float)exp / needed!.Value : 0;
        expLabel.Text = isRising ? $"{exp}/{needed}" : "";
        parcelCard.SceneObject.SetActive(reward != null);
        if (reward != null)
            parcelCard.Init(reward, RewardTag.Default);
    }
}

/// <summary>How the tickets of a day grow with the ranks of all places.</summary>
public sealed class UIAcademyLocationRankInfoPopup : UIBase
{
    [Bind] public Label currentCount = null!;
    [Bind] public UIAcademyLocationRankInfoList list = null!;

    protected override void OnEnable()
    {
        base.OnEnable();
        // Uses Get and a null check, so the popup can be enabled while the table isn't there; the
        // label then keeps its text.
        if (DataManager.Get<AcademyData>() != null)
            currentCount.Text = ZorvAccount.Instance.AcademyInfo.GetCurrencyCurrencyOverDayMax();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SampleAcademy.Fill();
    }
}

public sealed class UIAcademyLocationRankInfoList : ScrollViewController<long>
{
    protected override void OnEnable()
    {
        // Runs on each enabling, so the old rows have to go or they would appear twice. The rows
        // are in place before the base is enabled.
        ClearItems();
        AddItems(DataManager.Get<AcademyData>()?.GetAcademyTicketRankSums());
        base.OnEnable();
    }
}

public sealed class UIAcademyLocationRankInfoUnit : ScrollViewElement<long>
{
    [Bind] public Label rankSum = null!;
    [Bind] public Label info = null!;

    /// <summary>The first row tells how many there are, each other one how many more.</summary>
    public override void SetData(long item)
    {
        var data = DataManager.Need<AcademyData>();
        var isFirst = item == data.GetAcademyTicketRankSums().First();
        // Ticket maxima of 3, 4 and 6 read 3, +1 and +2. The row before is asked for only when
        // this isn't the first.
        var count = data.GetAcademyTicketExcel(item).ScheduleTicktetMax
            - (isFirst ? 0 : data.GetPrevAcademyTicketExcel(item).ScheduleTicktetMax);
        rankSum.Text = item.ToString(CultureInfo.InvariantCulture);
        info.Text = isFirst ? $"{count}" : $"+{count}";
        // A row counts as reached when the sum of all ranks equals it or is above it. If no colour
        // is set up for that state, the labels keep theirs.
        var isReached = ZorvAccount.Instance.AcademyInfo.TotalRankSum >= item;
        if (UIManager.Instance.Color.LocationRankColor.Find(color => color.Ok == isReached) is UIColorAcademyLocationRankCondition look)
        {
            rankSum.Color = look.Color;
            info.Color = look.Color;
        }
    }
}

/// <summary>A place has risen.</summary>
public sealed class UIAcademyLocationRankUp : UIBase
{
    [Bind] public Label rankLabel = null!;
    [Bind] public Picture expTexture = null!;
    [Bind] public Label rankInfo = null!;

    private long locationId, rank;
    private bool hasUnlockedZone;
    private Action? closedCallback;

    public void SetData(long location, long reached, bool opensZone, Action? closed)
    {
        locationId = location;
        rank = reached;
        hasUnlockedZone = opensZone;
        closedCallback = closed;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        rankLabel.Text = rank.ToString(CultureInfo.InvariantCulture);
        // The id is padded to two digits: place 3 takes LocationRank_Icon_03.
        expTexture.SetTexture($"UIs/00_Images/SchoolMap/LocationRank_Icon_{locationId:D2}", "");
        rankInfo.Text = ScreenLooks.Localize(hasUnlockedZone ? "UI_Academy_Location_RankUp_Info_Zone_Unlock"
            : "UI_Academy_Location_RankUp_Info_Reward_Increase");
    }

    public override void OnBack()
    {
        base.OnBack();
        // Taken out and cleared before the call, so it runs once even if OnBack is called again,
        // and a callback that sets a new one doesn't lose it.
        var closed = closedCallback;
        closedCallback = null;
        closed?.Invoke();
    }

    public override void Sample() => SetData(2, 3, true, null);
}
