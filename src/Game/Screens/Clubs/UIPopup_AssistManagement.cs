/*
 * Shows the students a player lends to her club, one column per kind of battle and one slot per
 * student, with the time lent and the credits earned. The popup keeps the list from the latest
 * response and hands it down through the columns, where each slot gets the record matching its
 * kind and number. A click travels back up through a callback that opens UIPopup_AssistSetSlot.
 * That popup asks for the list again after a change and may open UIPopup_AssistReward, which
 * splits up what the student earned.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The students that the player lends, by the kind of battle: what each has earned so far, and the way to change her.</summary>
public sealed class UIPopup_AssistManagement : UIBase
{
    /// <summary>The kinds of battle in which a student of others may help.</summary>
    private static readonly EchelonType[] echelonTypes = [EchelonType.Raid, EchelonType.TimeAttack, EchelonType.EventContent];

    [Bind] public UIAssisManagementEchelon[] assistManagementEchelons = [];

    /// <summary>
    /// Replaced as a whole by each answer and never null, so the columns can search it before the
    /// first answer has come.
    /// </summary>
    private List<ClanAssistSlotDB> assistSlotDBs = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        // The callback is handed down once, before any data, because the slots keep it for their
        // clicks.
        foreach (var column in assistManagementEchelons)
            column.Intitialize(OnAssistSetSlotPopup);
        // UIPopup_AssistSetSlot asks for the list again before it goes back, so the answer may
        // arrive while this popup is hidden.
        this.Hear<ClanMyAssistListResponseMessage>(message =>
        {
            assistSlotDBs = message.ClanMyAssistSlotDBs ?? [];
            Fill();
        }, evenHidden: true);
    }

    /// <summary>Without an answer the slots show what is known.</summary>
    public override IEnumerator Co_Loading()
    {
        // Fills once before waiting, so the slots aren't left blank. The answer fills them again
        // through the listener set up in OnCreate.
        Fill();
        yield return NetworkTaskManager.CoAsk<ClanMyAssistListNetworkTask>();
        yield return base.Co_Loading();
    }

    private void Fill()
    {
        // Column i shows echelonTypes[i], so the columns must be bound in the order Raid,
        // TimeAttack, EventContent, and there can't be more of them than kinds in that array.
        for (var i = 0; i < assistManagementEchelons.Length; i++)
            assistManagementEchelons[i].SetData(echelonTypes[i], assistSlotDBs);
    }

    public static void RequestMyAssistList() => NetworkTaskManager.Send<ClanMyAssistListNetworkTask>();

    /// <summary>
    /// Gives the next popup its way back: one callback to reload this list after a change, one to
    /// show the reward.
    /// </summary>
    private void OnAssistSetSlotPopup(int slotNumber, EchelonType type) =>
        UIManager.Instance.OpenAsync<UIPopup_AssistSetSlot>(popup =>
            popup.Initialize(slotNumber, type, RequestMyAssistList, OnAssistRewardPopup));

    public static void OnAssistRewardPopup(ClanAssistRewardInfo info) =>
        UIManager.Instance.OpenAsync<UIPopup_AssistReward>(popup => popup.Initialize(info));

    public override void Sample()
    {
        var students = SampleAccount.Fill().CharacterInventory.All.ToList();
        // One student lent for 19 hours with two rentals and one lent for 25 minutes. The third
        // student is used too, so the sample account needs at least three.
        assistSlotDBs =
        [
            new() { EchelonType = EchelonType.Raid, SlotNumber = 0, CharacterDBId = students[0].ServerId,
                DeployDate = ServerClock.Now.AddHours(-19), TotalRentCount = 2 },
            new() { EchelonType = EchelonType.TimeAttack, SlotNumber = 1, CharacterDBId = students[2].ServerId,
                DeployDate = ServerClock.Now.AddMinutes(-25) },
        ];
        Fill();
    }

    public override void SampleOpened() => Sample();
}

/// <summary>One kind of battle.</summary>
public sealed class UIAssisManagementEchelon : Behaviour
{
    [Bind] public Label Title = null!;
    [Bind] public UIAssistManagementSlot[] AssistManagementSlots = [];

    public void Intitialize(Action<int, EchelonType> onAssistSetSlotPopup)
    {
        // A slot's number is its place in the column, counted from 0. SetData looks records up by
        // that same number, so reordering the bound slots moves the students.
        for (var i = 0; i < AssistManagementSlots.Length; i++)
            AssistManagementSlots[i].Initialize(i, onAssistSetSlotPopup);
    }

    public void SetData(EchelonType echelonType, List<ClanAssistSlotDB> clanAssistSlotDBs)
    {
        // The enum member's name is the end of the text key, so Raid looks for a key ending in
        // _Raid, and renaming a member would change the key.
        Title.Text = ScreenLooks.Localize($"UI_ClanLobby_Popup_AssistManagement_Locale_{echelonType}");
        // Find gives null when no record has this kind and number, and the slot then shows as
        // empty.
        for (var i = 0; i < AssistManagementSlots.Length; i++)
            AssistManagementSlots[i].SetMemberInfo(echelonType,
                clanAssistSlotDBs.Find(slot => slot.EchelonType == echelonType && slot.SlotNumber == i));
    }
}

public sealed class UIAssistManagementSlot : Behaviour
{
    [Bind] public UICharacterCard clanMemberCharacterCard = null!;
    [Bind] public Label characterName = null!, cumulativeTime = null!, rewardCredit = null!;
    [Bind] public ZorvButton formationButton = null!, reFormationButton = null!;

    private int slotNumber;
    private EchelonType echelonType;
    private ClanAssistSlotDB? clanAssistSlotDB;
    private Action<int, EchelonType>? onAssistSetSlotPopup;

    /// <summary>
    /// Looked up on each read from the current kind and number, so it is only meaningful after
    /// Initialize and SetMemberInfo. Null when the data has no such row.
    /// </summary>
    private ClanAssistSlotData? AssistData =>
        DataManager.Need<ClanData>().TryGetAssistDataByEchelonTypeAndSlotNumber(echelonType, slotNumber, out var row) ? row : null;

    protected override void OnCreate()
    {
        formationButton.onClick.Add(OnClickConfirm);
        reFormationButton.onClick.Add(OnClickConfirm);
    }

    public void Initialize(int slotNumber, Action<int, EchelonType> onAssistSetSlotPopup) =>
        (this.slotNumber, this.onAssistSetSlotPopup) = (slotNumber, onAssistSetSlotPopup);

    /// <summary>Null for a slot without a student.</summary>
    public void SetMemberInfo(EchelonType type, ClanAssistSlotDB? slot)
    {
        // Must be set before the credits are worked out below, since Earned finds its data row
        // through it.
        echelonType = type;
        clanAssistSlotDB = slot;
        // Null both without a record and when the inventory lacks the recorded student. A student
        // is found only through a record, which is why slot can't be null where it is used below.
        var student = slot == null ? null : ZorvAccount.Instance.CharacterInventory.Find(slot.CharacterDBId);
        formationButton.SceneObject.SetActive(student == null);
        reFormationButton.SceneObject.SetActive(student != null);
        clanMemberCharacterCard.SetData(student, false, RewardTag.Default);
        // The card is only for show here; changing the student goes through the two buttons.
        clanMemberCharacterCard.GetCollider().Enabled = false;
        characterName.Text = student?.Name ?? "-";
        cumulativeTime.Text = student == null ? "-" : ClanInfoObject.GetDeployDate(ServerClock.Now - slot!.DeployDate);
        rewardCredit.Text = student == null ? "-" : Earned(slot!).ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Adds the reward for time lent and the reward for rentals: 760 and 600 would show as 1,360.
    /// It is worked out for the moment of filling and doesn't count on by itself.
    /// </summary>
    private long Earned(ClanAssistSlotDB slot)
    {
        if (AssistData is not ClanAssistSlotData row)
            return 0;
        var clubs = DataManager.Need<ClanData>();
        return First(ClanService.GetAssistCumulativeReward(clubs, row, slot, ServerClock.Now))
            + First(ClanService.GetAssistRentReward(clubs, row, slot));
    }

    /// <summary>
    /// Amount of the first parcel only, and 0 for a null or empty list, so callers can add or print
    /// it without checking.
    /// </summary>
    public static long First(List<ParcelInfo>? parcels) => parcels is [var first, ..] ? first.Amount : 0;

    /// <summary>A student that was lent can't be taken back in her first hour.</summary>
    private void OnClickConfirm()
    {
        // The waiting time comes from the data row. With a period of one hour, a student lent 25
        // minutes ago is refused, and one lent exactly an hour ago is let through. Without a
        // record or a row there is nothing to wait for.
        if (clanAssistSlotDB != null && AssistData is ClanAssistSlotData row
            && ServerClock.Now - clanAssistSlotDB.DeployDate < row.AssistTermRewardPeriod)
            ClanPopups.Tell("Alert_Clan_AssistSlotCooltime");
        else
            onAssistSetSlotPopup?.Invoke(slotNumber, echelonType);
    }
}

/// <summary>What a lent student has brought home.</summary>
public sealed class UIPopup_AssistReward : UIBase
{
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public Label cumulativeTime = null!, cumulativeCredit = null!, rentCount = null!, rentCredit = null!;
    [Bind] public ZorvButton okButton = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnBack);
    }

    /// <summary>
    /// Shows time and rental rewards separately, where the slot shows their sum. The time lent is
    /// counted up to this moment.
    /// </summary>
    public void Initialize(ClanAssistRewardInfo info)
    {
        characterCard.SetData(ZorvAccount.Instance.CharacterInventory.Find(info.CharacterDBId), false, RewardTag.Default);
        characterCard.GetCollider().Enabled = false;
        cumulativeTime.Text = ClanInfoObject.GetDeployDate(ServerClock.Now - info.DeployDate);
        cumulativeCredit.Text = Number(UIAssistManagementSlot.First(info.CumultativeRewardParcels));
        rentCount.Text = Number(info.RentCount);
        rentCredit.Text = Number(UIAssistManagementSlot.First(info.RentRewardParcels));

        // The invariant culture keeps the grouping the same on every device, so 1360 always reads
        // 1,360.
        static string Number(long value) => value.ToString("N0", CultureInfo.InvariantCulture);
    }

    public override void Sample() => Initialize(new()
    {
        CharacterDBId = SampleAccount.Fill().CharacterInventory.All.First().ServerId,
        DeployDate = ServerClock.Now.AddHours(-19),
        RentCount = 2,
        CumultativeRewardParcels = [new(CurrencyTypes.Gold, 760)],
        RentRewardParcels = [new(CurrencyTypes.Gold, 600)],
    });
}
