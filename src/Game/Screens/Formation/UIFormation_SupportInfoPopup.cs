/*
 * Lists the supporters of a team and what they add to each stat of those in front. OpenPopup fills
 * a card per supporter, then lets Sums work out the gains from the table of transfer factors and
 * hands each one to a stat slot. Sums is static and needs no open popup, only the character data.
 * Initialize gives the callback that OK runs to close.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What the helpers from afar add to the values of all in front.</summary>
public sealed class UIFormation_SupportInfoPopup : Behaviour
{
    [Bind] public SupportSlot[] SurpportSlots = [];
    [Bind] public UISupStatInfoSlot[] statSlots = [];
    [Bind] public ZorvButton OkButton = null!;

    private Action? closeCallback;

    protected override void OnCreate() => OkButton.onClick.Add(() => closeCallback?.Invoke());

    public void Initialize(Action? closeAction) => closeCallback = closeAction;

    public void OpenPopup(IReadOnlyList<CharacterObject> supports)
    {
        // Slots beyond the supporters get null and show "-" instead of being hidden.
        for (var i = 0; i < SurpportSlots.Length; i++)
            SurpportSlots[i].SetCharacter(supports.ElementAtOrDefault(i));
        // Each supporter's share is value * factor / 10000 in whole numbers, cut off before the
        // adding. A value of 1239 at factor 1000 gives 123, so two such supporters give 246, not
        // 247. The array keeps the loop below from reckoning the sums again for each slot.
        var sums = Sums(supports).ToArray();
        for (var i = 0; i < statSlots.Length; i++)
        {
            // Here the slots left over are hidden, unlike the cards above.
            statSlots[i].SceneObject.SetActive(i < sums.Length);
            if (i < sums.Length)
                statSlots[i].Initialize(sums[i].Stat, sums[i].Value);
        }
    }

    /// <summary>Each stat once, in the order of the table, also where no supporter adds anything.</summary>
    public static IEnumerable<(StatType Stat, long Value)> Sums(IReadOnlyCollection<CharacterObject> supports) =>
        DataManager.Need<CharacterData>().SupportorTransFactors.GroupBy(static row => row.TransSupportStats)
            .Select(rows => (rows.Key,
                rows.Sum(row => supports.Sum(who => who.CurrentStatValue(row.TransSupportStats) * row.TransSupportStatsFactor / 10000))));

    /// <summary>A supporter's card, name and kind.</summary>
    public sealed class SupportSlot : Behaviour
    {
        [Bind] public UICharacterCard CharacterCard = null!;
        [Bind] public Label NameLabel = null!, SquadText = null!;

        public void SetCharacter(CharacterObject? character)
        {
            CharacterCard.DisableAllMark();
            CharacterCard.SetData(character, false, RewardTag.Default);
            NameLabel.Text = character?.Name ?? "-";
            SquadText.Text = character == null ? "-" : ScreenLooks.Localize("UI_Fomation_TransStat_SpecialSlot");
        }
    }
}

/// <summary>One value and what it gains.</summary>
public sealed class UISupStatInfoSlot : Behaviour
{
    [Bind] public Label NameLabel = null!, ValueLabel = null!;

    public void Initialize(StatType statType, long value)
    {
        NameLabel.Text = UIService.GetCharacterStatTypeString(statType);
        // Written without group separators and alike in any language: 1234 stays "1234".
        ValueLabel.Text = value.ToString(CultureInfo.InvariantCulture);
    }
}
