/*
 * Shows one lent student as a card and passes a click on to its owner with the slot's number.
 * Initialize must come first, since it stores the number and the callback; SetMemberInfo then
 * fills the card and keeps the slot's record, from which a click works out whether the student may
 * be changed yet.
 */
namespace Zorv.Screens;

/// <summary>A lent student in a place that has room for her card alone.</summary>
public sealed class UIAssistSlot : Behaviour
{
    [Bind] public UICharacterCard clanMemberCharacterCard = null!;
    [Bind] public ZorvButton confirmButton = null!;

    private int slotNumber;
    private ClanAssistSlotDB? clanAssistSlotDB;
    private ClanAssistSlotData? assistData;
    private Action<int>? onAssistSetSlotPopup;

    protected override void OnCreate() => confirmButton.onClick.Add(OnClickConfirm);

    public void Initialize(int slotNumber, Action<int> onAssistSetSlotPopup)
    {
        this.slotNumber = slotNumber;
        this.onAssistSetSlotPopup = onAssistSetSlotPopup;
        clanMemberCharacterCard.SetDisable(true);
    }

    public void SetEmpty() => clanMemberCharacterCard.SetDisable(true);

    public void SetMemberInfo(ClanAssistSlotDB slot)
    {
        clanAssistSlotDB = slot;
        assistData = DataManager.Need<ClanData>().TryGetAssistDataByEchelonTypeAndSlotNumber(slot.EchelonType, slot.SlotNumber, out var row)
            ? row : null;
        if (ZorvAccount.Instance.CharacterInventory.Find(slot.CharacterDBId) is CharacterObject student)
            clanMemberCharacterCard.SetData(student, false, RewardTag.Default);
        else
            SetEmpty();
    }

    /// <summary>A student that was lent can't be taken back in her first hour.</summary>
    private void OnClickConfirm()
    {
        // The wait is the row's AssistTermRewardPeriod: with one hour, a student lent 59 minutes
        // ago is refused and one lent exactly 60 minutes ago is let through. Without a slot record
        // or its data row there is no wait.
        if (clanAssistSlotDB != null && assistData != null
            && ServerClock.Now - clanAssistSlotDB.DeployDate < assistData.AssistTermRewardPeriod)
            ClanPopups.Tell("ClanRejoinCoolOff");
        else
            onAssistSetSlotPopup?.Invoke(slotNumber);
    }
}
