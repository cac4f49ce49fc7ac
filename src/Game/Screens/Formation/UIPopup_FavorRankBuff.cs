/*
 * Shows one slot for each place in a team and fills it from the character in that position.
 * Initialize hands each group to Fill, which goes through the slots and either sets or clears each
 * one. A slot works out its own texts, looking up the bonus in WorldRaidData by the character's
 * bond rank.
 */
namespace Zorv.Screens;

/// <summary>How much each member of a team adds in the world raid, for her bond with the player.</summary>
public sealed class UIPopup_FavorRankBuff : UIBase
{
    [Bind] public UIFavorRankSlot[] StrikerSlots = [], SpecialSlots = [];

    public void Initialize(CharacterObject?[] strikers, CharacterObject?[] specials)
    {
        Fill(StrikerSlots, strikers);
        Fill(SpecialSlots, specials);
    }

    private static void Fill(UIFavorRankSlot[] slots, CharacterObject?[] members)
    {
        // The slots set the count: a missing or null member clears its slot, and members beyond
        // the last slot are ignored.
        for (var i = 0; i < slots.Length; i++)
            if (members.ElementAtOrDefault(i) is CharacterObject member)
                slots[i].SetCharacter(member);
            else
                slots[i].ClearCharacter();
    }

    public override void Sample()
    {
        CharacterObject[] students = [.. SampleAccount.Fill().CharacterInventory.All];
        Initialize(students[..3], students[4..6]);
    }
}

public sealed class UIFavorRankSlot : Behaviour
{
    [Bind] public SceneObject EmptySlot = null!;
    [Bind] public UICharacterCard CharacterCard = null!;
    [Bind] public Label FavorRankLabel = null!, BuffValueText = null!;

    /// <summary>A borrowed student's bond is with another player.</summary>
    public void SetCharacter(CharacterObject character)
    {
        EmptySlot.SetActive(false);
        CharacterCard.SceneObject.SetActive(true);
        CharacterCard.SetData(character, true, RewardTag.Default);
        FavorRankLabel.Text = $"{character.FavorRank}";
        // The bonus is divided by 100 for display, so 1500 reads 15%. A borrowed student, or a
        // rank without a row, gets a dash.
        BuffValueText.Text = character.AssistDB == null && DataManager.Need<WorldRaidData>().TryGetFavorBuffExcelByRank(character.FavorRank, out var row)
            ? $"{row.WorldRaidFavorRankBonus / 100}%" : "-";
    }

    public void ClearCharacter()
    {
        EmptySlot.SetActive(true);
        CharacterCard.SceneObject.SetActive(false);
        FavorRankLabel.Text = "-";
        BuffValueText.Text = "-";
    }
}
