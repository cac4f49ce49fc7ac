/*
 * Holds the places of a team: FormationPosition has the tags, the mulligan flag and the buff mark,
 * TeamPosition carries a loaded figure, and SupportPosition shows a card. InitUI comes first,
 * since refreshing the marks of an occupied place asks the team view. SetCharacter then puts
 * somebody in and refreshes what depends on it, and ClearCharacter resets the flags before it
 * empties the place. UIEchelonInfo reads Occupant, SlotIndex and IsMulligan back when it builds
 * the team to save.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What both kinds of places have: tags that a touch shows for a while, and marks.</summary>
public abstract class FormationPosition : Behaviour
{
    private const float TagSeconds = 3;

    [Bind(Optional = true)] public SceneObject? BuffOnObject, MulliganMark;
    [Bind(Optional = true)] public ZorvButton? AttackTypeButton, ArmorTypeButton;
    [Bind(Optional = true)] public SceneObject? AttackTypeTag, ArmorTypeTag;

    protected UIEchelonInfo uiEchelonInfo { get; private set; } = null!;

    /// <summary>
    /// Kept so that StopTags can end a tag's wait before its time is over.
    /// </summary>
    private Routine? tagRoutine;

    public int SlotIndex { get; private set; }

    public bool IsMulligan { get; private set; }

    /// <summary>The student that stands here.</summary>
    public abstract CharacterObject? Occupant { get; }

    public virtual void InitUI(UIEchelonInfo ui, int index)
    {
        uiEchelonInfo = ui;
        SlotIndex = index;
        AttackTypeButton?.onClick.Add(() => ShowTag(AttackTypeTag));
        ArmorTypeButton?.onClick.Add(() => ShowTag(ArmorTypeTag));
        StopTags();
    }

    private void ShowTag(SceneObject? tag)
    {
        if (Occupant == null)
            return;
        // The stop goes through the team view, not just this place, and comes before the new
        // routine is stored, so that it doesn't end the tag that is about to start.
        uiEchelonInfo.StopTags();
        tagRoutine = StartRoutine(CoShow(tag));
    }

    private static IEnumerator CoShow(SceneObject? tag)
    {
        Utility.SetActive(tag, true);
        yield return new WaitRealSeconds(TagSeconds);
        Utility.SetActive(tag, false);
    }

    public void StopTags()
    {
        // A stopped routine never reaches its own last step, so both tags are hidden here by hand.
        StopRoutine(tagRoutine);
        Utility.SetActive(AttackTypeTag, false);
        Utility.SetActive(ArmorTypeTag, false);
    }

    /// <summary>The student's card lies in the hand when the battle begins.</summary>
    public void SetMulligan(bool active)
    {
        // The flag belongs to the place, not to the student: SetCharacter doesn't move it, so
        // whoever moves a student has to carry it along.
        IsMulligan = active;
        Utility.SetActive(MulliganMark, active);
    }

    public void ActiveBuffOnObject(bool active) => Utility.SetActive(BuffOnObject, active);

    public abstract void RefreshTag();

    public abstract void RefreshLeader();

    public virtual void ClearCharacter()
    {
        SetMulligan(false);
        ActiveBuffOnObject(false);
        StopTags();
    }
}

/// <summary>One of the four places in front.</summary>
public sealed class TeamPosition : FormationPosition
{
    [Bind(Optional = true)] public SceneObject? UsingSprite, ReadySprite, BlackListSprite, LeaderMark, AssistMark, ComingMark;
    [Bind] public UICharacterInfo UIFormationInfo = null!;
    [Bind] public ZorvButton Empty = null!;
    [Bind] public SceneObject CharacterPos = null!;

    /// <summary>
    /// True from Await until SetCharacter. It keeps the Empty button hidden and ComingMark shown
    /// while there is no figure yet.
    /// </summary>
    private bool isAwaited;

    /// <summary>Null for an empty place.</summary>
    public CharacterEchelon? Character { get; private set; }

    /// <summary>
    /// Follows the figure alone, so a student announced by Await doesn't count as occupant until
    /// SetCharacter brings her model.
    /// </summary>
    public override CharacterObject? Occupant => Character != null ? Character.CharacterObject : null;

    public override void InitUI(UIEchelonInfo ui, int index)
    {
        base.InitUI(ui, index);
        Empty.onClick.Add(() => uiEchelonInfo.OpenEchelonEdit(SquadType.Main, 0));
    }

    /// <summary>The student's figure is still being loaded: the place is taken all the same.</summary>
    public void Await(CharacterObject who)
    {
        isAwaited = true;
        UIFormationInfo.SetData(who);
        RefreshEmpty();
    }

    public void SetCharacter(CharacterEchelon? model)
    {
        // Both fields are set before the refreshes below, which read them.
        Character = model;
        isAwaited = false;
        if (model != null)
        {
            // The figure hangs under this place at its origin, and CurPosition has to point here
            // as well, because ChangeCharacter finds the place she came from through it.
            model.Transform.SetParent(CharacterPos.Transform, keepWorld: false);
            model.Transform.LocalPosition = default;
            model.CurPosition = this;
        }
        UIFormationInfo.SetData(Occupant);
        RefreshEmpty();
        RefreshTag();
        RefreshLeader();
    }

    /// <summary>The carried student is dropped here, and the student that stood here goes where she came from.</summary>
    public void ChangeCharacter(CharacterEchelon model)
    {
        // Dropped on her own place, or coming from no front place, she just snaps back to the
        // origin of her present parent, and nothing is saved.
        if (model.CurPosition is not TeamPosition previous || previous == this)
        {
            model.Transform.LocalPosition = default;
            return;
        }
        // Both are remembered before SetCharacter overwrites this place. Example: A stands here
        // with the mulligan flag, B comes from another place without it; afterwards B stands here
        // unflagged and A stands there flagged. If this place was empty, the other one becomes
        // empty.
        var (other, isOthersFirst) = (Character, IsMulligan);
        SetCharacter(model);
        previous.SetCharacter(other);
        // This place has to read the previous one's flag before the next line replaces it.
        SetMulligan(previous.IsMulligan);
        previous.SetMulligan(isOthersFirst);
        // Saves the team if the swap changed it, and tells the listeners.
        UIManager.Instance.StartRoutine(uiEchelonInfo.SortPosition(null));
    }

    public override void ClearCharacter()
    {
        base.ClearCharacter();
        // Unlike SetCharacter(null), which only lets go of the figure, this destroys it. A figure
        // that is to stand elsewhere must not be cleared this way.
        if (Character != null)
        {
            Character.SceneObject.SetActive(false);
            Destroy(Character.SceneObject);
        }
        SetCharacter(null);
    }

    public void HideEmpty() => Empty.SceneObject.SetActive(false);

    public void RefreshEmpty()
    {
        // A place is free only if it has no figure and awaits none.
        Empty.SceneObject.SetActive(Character == null && !isAwaited);
        Utility.SetActive(ComingMark, isAwaited);
    }

    public override void RefreshLeader() => Utility.SetActive(LeaderMark, Character is { IsLeader: true });

    public override void RefreshTag()
    {
        var who = Occupant;
        Utility.SetActive(UsingSprite, who != null && uiEchelonInfo.IsUsing(who.ServerId));
        Utility.SetActive(ReadySprite, who != null && uiEchelonInfo.IsReady(who.ServerId));
        Utility.SetActive(BlackListSprite, who != null && uiEchelonInfo.IsForbiddenCharacter(who));
        Utility.SetActive(AssistMark, who is { AssistDB: not null });
    }
}

/// <summary>One of the two places behind, where a card stands for the student.</summary>
public sealed class SupportPosition : FormationPosition
{
    [Bind] public SceneObject Empty = null!;
    [Bind] public UICharacterInfo CharacterInfo = null!;
    [Bind(Optional = true)] public SceneObject? LeaderIcon, AssistIcon;

    /// <summary>
    /// Setting it doesn't change the icon; RefreshLeader or SetCharacter has to follow.
    /// </summary>
    public bool IsLeader { get; set; }

    public CharacterObject? Character { get; private set; }

    public override CharacterObject? Occupant => Character;

    public override void InitUI(UIEchelonInfo ui, int index)
    {
        base.InitUI(ui, index);
        // The whole place is touched, empty or not.
        if (CharacterInfo.CharacterCard is UICharacterCard card)
            card.GetCollider().Enabled = false;
        // A place without a button is only for show and gets neither the editor nor the details.
        if (GetComponent<ZorvButton>() is not ZorvButton button)
            return;
        button.onClick.Add(() => uiEchelonInfo.OpenEchelonEdit(SquadType.Support, Character?.ServerId ?? 0));
        button.onLongPress.Add(() =>
        {
            // Details open for the player's own students only, and not while a figure is being
            // dragged, when a long press is part of the drag.
            if (Character is { AssistDB: null } who && !uiEchelonInfo.isDragging)
                uiEchelonInfo.OpenCharacterDetail(who.ServerId);
        });
    }

    public void SetCharacter(CharacterObject? character)
    {
        Character = character;
        CharacterInfo.SetData(character);
        Empty.SetActive(character == null);
        RefreshTag();
        RefreshLeader();
    }

    public override void ClearCharacter()
    {
        base.ClearCharacter();
        // Reset before SetCharacter, which refreshes the leader icon from it.
        IsLeader = false;
        SetCharacter(null);
    }

    public override void RefreshLeader() => Utility.SetActive(LeaderIcon, IsLeader);

    public override void RefreshTag()
    {
        // The icon belongs to the place, so it is set before the return for places without a card.
        Utility.SetActive(AssistIcon, Character is { AssistDB: not null });
        if (CharacterInfo.CharacterCard is not UICharacterCard card)
            return;
        Utility.SetActive(card.UsingMark, Character != null && uiEchelonInfo.IsUsing(Character.ServerId));
        Utility.SetActive(card.ReadyMark, Character != null && uiEchelonInfo.IsReady(Character.ServerId));
        Utility.SetActive(card.BlackListMark, Character != null && uiEchelonInfo.IsForbiddenCharacter(Character));
    }
}
