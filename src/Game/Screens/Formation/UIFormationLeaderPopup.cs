/*
 * Lets the player pick which member leads a team. Initialize must hand over the team before
 * OpenPopup reads its positions, fills the cards and lights the current leader. A touched card
 * reports back through OnClickCardCB and only moves the selection held here. The team itself
 * changes when OK passes that id to SelectLeader, while Cancel goes straight to the close
 * callback.
 */
namespace Zorv.Screens;

/// <summary>Chooses the team's leader. A borrowed student can't lead.</summary>
public sealed class UIFormationLeaderPopup : Behaviour
{
    [Bind] public ZorvButton OkButton = null!, CancelButton = null!;
    [Bind] public UIFormationInfo[] UIFormationInfos = [];

    private UIEchelonInfo uiEchelonInfo = null!;
    private Action? closeCallback;
    private long curSelectServerId = -1;

    protected override void OnCreate()
    {
        OkButton.onClick.Add(OnClickOk);
        CancelButton.onClick.Add(() => closeCallback?.Invoke());
        foreach (var card in UIFormationInfos)
            card.OnClickCardCB = OnClickCard;
    }

    public void Initialize(UIEchelonInfo ui, Action? closeAction) => (uiEchelonInfo, closeCallback) = (ui, closeAction);

    public void OpenPopup(long curLeader)
    {
        // Empty positions drop out, so the cards close up: occupants A, nobody, B fill the first
        // two cards, and the cards left over get null.
        CharacterObject[] members = [.. uiEchelonInfo.Positions.Select(static position => position.Occupant).OfType<CharacterObject>()];
        for (var i = 0; i < UIFormationInfos.Length; i++)
            UIFormationInfos[i].SetCharacter(members.ElementAtOrDefault(i));
        // Comes after the filling, because each card compares the id with the student it holds by
        // then.
        Select(curLeader);
    }

    private void Select(long serverId)
    {
        curSelectServerId = serverId;
        foreach (var card in UIFormationInfos)
            card.SetSelect(serverId);
    }

    private void OnClickCard(UIFormationInfo card)
    {
        // An empty card and a borrowed student both fail this pattern, and the earlier selection
        // stays.
        if (card.ChracterObject is { AssistDB: null } who)
            Select(who.ServerId);
    }

    private void OnClickOk()
    {
        uiEchelonInfo.SelectLeader(curSelectServerId);
        closeCallback?.Invoke();
    }
}

/// <summary>A card of the choice.</summary>
public sealed class UIFormationInfo : Behaviour
{
    [Bind] public UICharacterCard CharacterInfo = null!;
    [Bind] public Label NameLabel = null!;
    [Bind] public SceneObject AssistDim = null!;
    [Bind] public ZorvButton Button = null!;

    public CharacterObject? ChracterObject { get; private set; }

    public Action<UIFormationInfo>? OnClickCardCB { get; set; }

    protected override void OnCreate() => Button.onClick.Add(() => OnClickCardCB?.Invoke(this));

    public void SetCharacter(CharacterObject? character)
    {
        ChracterObject = character;
        CharacterInfo.DisableAllMark();
        CharacterInfo.SetData(character, false, RewardTag.Default);
        NameLabel.Text = character?.Name ?? "";
        AssistDim.SetActive(character?.AssistDB != null);
        Button.isColliderEnabled = character != null;
    }

    public void SetSelect(long serverId)
    {
        // On an empty card the left side is null, which equals no id, not even 0, so it stays
        // unlit.
        var isLeader = ChracterObject?.ServerId == serverId;
        CharacterInfo.Selected = isLeader;
        Utility.SetActive(CharacterInfo.LeaderMark, isLeader);
    }
}
