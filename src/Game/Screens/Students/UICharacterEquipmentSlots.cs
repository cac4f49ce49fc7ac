/*
 * Fills a row of equipment cards from one character, or hides the cards when there is none.
 * SetData clears the dot of each slot and hands the slot to Fill, which draws the worn item or a
 * sample of what fits, and lights the dot through ShowDot when something can be put on. Dots and
 * tooltips are matched to cards by index and may be fewer than the cards. The dots also hold the
 * answer that isCanBoundEquipment gives, so SetData has to run first.
 */
namespace Zorv.Screens;

/// <summary>What a character wears, a card a slot. An empty slot shows what would fit, and blinks when the player has it.</summary>
public sealed class UICharacterEquipmentSlots : Behaviour
{
    [Bind] public UIEquipmentCard[] equipCardSlots = [];
    [Bind(Optional = true)] public SceneObject[] dots = [];
    [Bind(Optional = true)] public TooltipButton[] TooltipButtons = [];

    public void SetData(CharacterObject? characterToChangeEquip)
    {
        for (var slot = 0; slot < equipCardSlots.Length; slot++)
        {
            equipCardSlots[slot].SceneObject.SetActive(characterToChangeEquip != null);
            // Fill lights a dot only for an empty slot, so without this a slot that has since been
            // filled would go on blinking.
            ShowDot(slot, false);
            if (characterToChangeEquip != null)
                Fill(characterToChangeEquip, slot);
        }
    }

    private void Fill(CharacterObject character, int slot)
    {
        var card = equipCardSlots[slot];
        var worn = ZorvAccount.Instance.EquipmentInventory.Find(character.GetEquipmentItemServerId(slot));
        var canEquip = false;
        if (character.IsEquipped(slot))
        {
            card.SetData(worn, false, RewardTag.Default);
        }
        else
        {
            // Clears the card first; the sample is then drawn over it, and only if a wearable row
            // of the category is found.
            card.SetData(null, false, RewardTag.Default);
            var category = character.GetEquipmentItemCategory(slot);
            if (DataManager.Need<EquipmentItemData>().GetEquipmentFromCategory(category)
                .Find(static row => row.Wear) is { IsEmpty: false } first)
                card.SetUI(first.Id, 0, RewardTag.Default);
            canEquip = RedDotService.CanEquip(character, slot);
            ShowDot(slot, canEquip);
        }
        // What can be put on is put on by a tap; all else tells what it is.
        if ((slot < TooltipButtons.Length ? TooltipButtons[slot] : card.TooltipButton) is TooltipButton tooltip)
        {
            tooltip.SetStatDisplay(worn);
            tooltip.SetShortcutVisibility(worn == null);
            tooltip.Enabled = !canEquip;
        }
        card.SetEquipmentMountingSlot(character, slot);
        if (card.TooltipButton is { IsShortcutVisible: true } own)
            own.TargetCount = 1;
    }

    private void ShowDot(int slot, bool isShown)
    {
        if (slot < dots.Length)
            dots[slot].SetActive(isShown);
        if (equipCardSlots[slot].Dim is not TweenAlpha blink)
            return;
        blink.Enabled = isShown;
        // Rewinds when switching off too, so that the card isn't left half faded.
        blink.ResetToBeginning();
        if (isShown)
            blink.PlayForward();
    }

    public void EnableInteractions(bool enable)
    {
        foreach (var card in equipCardSlots)
            card.EnableInteraction(enable);
    }

    public bool isCanBoundEquipment() => Array.Exists(dots, static dot => dot.ActiveSelf);
}
