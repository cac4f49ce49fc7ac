namespace Zorv.Ui;

/// <summary>One student in a list from which one is chosen.</summary>
public sealed class ClanAssistCharacter
{
    public CharacterObject Character { get; init; } = null!;

    public bool IsSelect { get; set; }
}

/// <summary>A row of such a list. Its last places may be empty.</summary>
public sealed class ClanAssistCharEditInfo
{
    public ClanAssistCharacter?[] Characters { get; init; } = [];

    /// <summary>What stands under the cards.</summary>
    public SortingRule SortingRule { get; init; }
}

public sealed class UIAssistScrollViewController : ScrollViewController<ClanAssistCharEditInfo>
{
    private Action<UIAssistSetSlot>? clickSlotEventDelegate, longPressSlotEventDelegate;

    /// <summary>Kept here, because a list makes the rows that fill its window later.</summary>
    public void Initialize(Action<UIAssistSetSlot> clickSlotEventDelegate, Action<UIAssistSetSlot> longPressSlotEventDelegate) =>
        (this.clickSlotEventDelegate, this.longPressSlotEventDelegate) = (clickSlotEventDelegate, longPressSlotEventDelegate);

    internal void OnClick(UIAssistSetSlot place) => clickSlotEventDelegate?.Invoke(place);

    internal void OnLongPress(UIAssistSetSlot place) => longPressSlotEventDelegate?.Invoke(place);

    /// <summary>Also of the rows that aren't seen now.</summary>
    public void ResetSelectState()
    {
        foreach (var row in UIElements.OfType<UIAssistSetSlotGroup>())
            row.ResetSelectState();
        foreach (var place in Items.SelectMany(static row => row.Characters).OfType<ClanAssistCharacter>())
            place.IsSelect = false;
    }
}

public sealed class UIAssistSetSlotGroup : ScrollViewElement<ClanAssistCharEditInfo>
{
    [Bind] public UIAssistSetSlot[] Characters = [];

    public void ResetSelectState()
    {
        foreach (var place in Characters)
            place.SetSelect(false);
    }

    public override void SetData(ClanAssistCharEditInfo item)
    {
        for (var i = 0; i < Characters.Length; i++)
        {
            var who = item.Characters.ElementAtOrDefault(i);
            Characters[i].SceneObject.SetActive(who != null);
            if (who != null)
                Characters[i].SetData(who, item.SortingRule);
        }
    }
}

/// <summary>A student's card with her mark and with the value by which the list is sorted.</summary>
public sealed class UIAssistSetSlot : Behaviour
{
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public SceneObject selectObject = null!;
    [Bind(Optional = true)] public CharacterSortSigns? sortSigns;
    [Bind] public ZorvButton button = null!;

    public ClanAssistCharacter? slotInfo { get; private set; }

    public UICharacterCard CharacterCard => characterCard;

    public bool IsSelect => slotInfo is { IsSelect: true };

    protected override void OnCreate()
    {
        // The whole place is touched, with the text below the card.
        characterCard.GetCollider().Enabled = false;
        button.onClick.Add(() => GetComponentInParent<UIAssistScrollViewController>()?.OnClick(this));
        button.onLongPress.Add(() => GetComponentInParent<UIAssistScrollViewController>()?.OnLongPress(this));
    }

    public void SetData(ClanAssistCharacter clanAssistCharacter, SortingRule sortingRule)
    {
        slotInfo = clanAssistCharacter;
        characterCard.SetData(clanAssistCharacter.Character, true, RewardTag.Default);
        characterCard.DisableAllMark();
        selectObject.SetActive(clanAssistCharacter.IsSelect);
        if (sortSigns != null)
            sortSigns.Show(clanAssistCharacter.Character, sortingRule);
    }

    public void SetSelect(bool select)
    {
        if (slotInfo == null)
            return;
        slotInfo.IsSelect = select;
        selectObject.SetActive(select);
    }
}
