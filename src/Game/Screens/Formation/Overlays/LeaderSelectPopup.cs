/*
 * Keeps a leader choice inside the popup until OK hands it to UIEchelonInfo.SelectLeader, so back
 * and cancel leave the team as it was. InitUI has to run before Open, because Open fills the cards
 * from the positions of the stored team view. Open ends by selecting the current leader, which
 * sets both the highlight and the remembered id.
 */
namespace Zorv.Screens;

/// <summary>Chooses the leader among the members in front. A borrowed student can't lead.</summary>
public sealed class LeaderSelectPopup : Behaviour
{
    [Bind] public ZorvButton BackButton = null!, OkButton = null!, CancelButton = null!;
    [Bind] public UICharacterCard[] CharacterCards = [];
    [Bind] public SceneObject[] SelectSprites = [];

    private UIEchelonInfo uiEchelonInfo = null!;
    private long curSelectServerId = -1;

    protected override void OnCreate()
    {
        BackButton.onClick.Add(OnClickBack);
        CancelButton.onClick.Add(OnClickBack);
        OkButton.onClick.Add(OnClickOk);
        this.Hear<ClickCharacterCardMessage>(touched => SelectCard(touched.UniqueId));
    }

    public void InitUI(UIEchelonInfo ui) => uiEchelonInfo = ui;

    public void Open(long curLeader)
    {
        SceneObject.SetActive(true);
        // Card i shows place i, so the team needs at least as many positions as there are cards.
        for (var i = 0; i < CharacterCards.Length; i++)
        {
            CharacterCards[i].SetData(uiEchelonInfo.Positions[i].Occupant, false, RewardTag.Default);
            CharacterCards[i].Selected = false;
            if (uiEchelonInfo.Positions[i].Occupant == null)
                CharacterCards[i].SetDisable(true);
        }
        SelectCard(curLeader);
    }

    public void SelectCard(long serverId)
    {
        var chosen = Array.FindIndex(CharacterCards, card => card.CharacterObject?.ServerId == serverId);
        // A borrowed student ends the call here, which leaves the earlier highlight and id in
        // force.
        if (chosen >= 0 && CharacterCards[chosen].CharacterObject is { AssistDB: not null })
            return;
        // An id that is on no card gives -1 and switches off all the sprites; LeaderId's 0 for a
        // team without a leader ends up so.
        for (var i = 0; i < SelectSprites.Length; i++)
            SelectSprites[i].SetActive(i == chosen);
        curSelectServerId = serverId;
    }

    public void OnClickOk()
    {
        OnClickBack();
        uiEchelonInfo.SelectLeader(curSelectServerId);
    }

    public void OnClickBack() => SceneObject.SetActive(false);
}
