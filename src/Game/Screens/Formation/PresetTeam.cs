/*
 * Fills a row of cards from a preset and reports whether any student is in it. SetData walks the
 * striker and special cards by index and lets Show decide how each one looks: empty, owned or
 * dimmed. A null preset goes the same way with id 0 for each card, so old contents are cleared
 * too.
 */
namespace Zorv.Screens;

/// <summary>The faces of a saved formation. Students that the player doesn't have stand there dimmed.</summary>
public sealed class PresetTeam : Behaviour
{
    [Bind] public UICharacterCard[] strikerCards = [], specialCards = [];

    /// <summary>False for an empty one.</summary>
    public bool SetData(EchelonPresetDB? preset)
    {
        // The preset's id lists must be at least as long as the card arrays, since the cards set
        // the range.
        for (var i = 0; i < strikerCards.Length; i++)
            Show(strikerCards[i], preset?.StrikerUniqueIds[i] ?? 0, preset);
        for (var i = 0; i < specialCards.Length; i++)
            Show(specialCards[i], preset?.SpecialUniqueIds[i] ?? 0, preset);
        return preset != null && preset.StrikerUniqueIds.Concat(preset.SpecialUniqueIds).Any(static id => id != 0);
    }

    private void Show(UICharacterCard card, long id, EchelonPresetDB? preset)
    {
        card.DisableAllMark();
        // Null means either an empty slot or a student not owned; the id tells the two apart
        // below.
        var own = id == 0 ? null : ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(id)?[0];
        if (own != null || id == 0)
            card.SetData(own, false, RewardTag.Default);
        else
            card.SetUI(ParcelType.Character, id, -1, true, RewardTag.Default);
        Utility.SetActive(card.PresetDimMark, id != 0 && own == null);
        // The leader mark is kept to striker cards, even if a special card carries the same id.
        Utility.SetActive(card.LeaderMark, id != 0 && id == preset?.LeaderUniqueId && strikerCards.Contains(card));
        card.SetMulliganMark(own != null && preset?.MulliganUniqueIds?.Contains(id) == true);
    }
}
