/*
 * Drives one student's figure on the formation screen, from touch to placement. Initialize must
 * run first, because it finds the animator and springs and hooks up the touch handlers.
 * InitAnimation then picks the two animation names. A press goes through OnPress to PickUp, drags
 * move the figure and keep track of the nearest TeamPosition, and the release runs Drop, which
 * hands the figure to that position. Clicks and long presses open the editor or the student's
 * details instead. IsDrag and closestPosition carry the state between these steps, and OnDisable
 * ends a carry that never got its release.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>A student of the team as she stands on the screen: picked up, dragged to another place, touched to be changed.</summary>
public sealed class CharacterEchelon : Behaviour
{
    private const string Layer = "Base Layer.", IdleState = "FormationIdle", PickupState = "FormationPickup";

    /// <summary>A carried student covers the others and their signs.</summary>
    private const int CarriedDepth = 40;

    private UIEchelonInfo uiEchelonInfo = null!;
    private Animator? animator;
    private DynamicCharacter? springs;
    private UIWidgetInsertRenderQueue place = null!;
    private TeamPosition? closestPosition;
    private Routine? pickupRelease;
    private Vector3 offset;
    private bool isMoved;
    private string idleAniName = "", pickupAniName = "";

    public CharacterObject CharacterObject { get; private set; } = null!;

    public TeamPosition? CurPosition { get; set; }

    public bool IsLeader { get; set; }

    /// <summary>The student is being carried.</summary>
    public bool IsDrag { get; private set; }

    public string AddressKey => AddressOf(CharacterObject);

    public static string AddressOf(CharacterObject character) => $"Character/{character.CharacterExcel.ModelPrefabName}";

    /// <summary>
    /// Call this once per figure, since the touch events gain their handlers with += and a second
    /// call would make each touch act twice.
    /// </summary>
    public void Initialize(UIEchelonInfo ui, CharacterObject character, bool isLeader)
    {
        uiEchelonInfo = ui;
        CharacterObject = character;
        IsLeader = isLeader;
        animator = GetComponentInChildren<Animator>();
        springs = GetComponentInChildren<DynamicCharacter>();
        // Has to follow the lookup of springs, since Swing returns at once while that field is
        // null.
        Swing(false);
        place = GetOrAddComponent<UIWidgetInsertRenderQueue>();
        place.AddToSyncedRenderers(SceneObject.GetComponentsInChildren<Renderer>(includeInactive: true), true);
        var touches = GetOrAddComponent<TouchListener>();
        touches.Pressed += OnPress;
        touches.Dragged += _ => OnDrag();
        touches.Clicked += OnClick;
        var button = GetOrAddComponent<ZorvButton>();
        button.PlaySound = false;
        button.onLongPress.Add(LongPress);
    }

    /// <summary>A state without a clip leaves the one that all figures have.</summary>
    public void InitAnimation()
    {
        var row = DataManager.Get<Data.AnimatorData>()?.GetData(animator?.Controller?.Name ?? "") ?? default;
        idleAniName = NameOf(IdleState, "Normal.Idle");
        pickupAniName = NameOf(PickupState, "MoveIng");
        Play(idleAniName);

        // The state's own name is kept unless its data has a null or empty clip name. An idle
        // state without a clip thus plays "Normal.Idle", and a pickup state without one plays
        // "MoveIng".
        string NameOf(string state, string otherwise) =>
            Data.AnimatorData.GetStateData(row, state) is { ClipName: null or "" } ? otherwise : state;
    }

    protected override void OnEnable() => Play(idleAniName);

    private void Play(string state)
    {
        // OnEnable can come before InitAnimation has set the names; the empty name is skipped
        // then, as is a figure without an animator.
        if (state != "" && animator != null)
            animator.Play(Layer + state);
    }

    private void Swing(bool isOn)
    {
        if (springs == null)
            return;
        springs.SkipCalculation(1);
        springs.ApplyInert(isOn, 0);
    }

    private bool CanMove => uiEchelonInfo.Init && !uiEchelonInfo.IsDeployedEchelon;

    public void OnPress(bool press)
    {
        if (!CanMove)
            return;
        if (press)
            PickUp();
        else
            Drop();
    }

    private void PickUp()
    {
        // Ends here when the screen already reports a drag, so a second press doesn't lift another
        // figure.
        if (uiEchelonInfo.isDragging)
            return;
        foreach (var position in uiEchelonInfo.Positions)
            position.HideEmpty();
        // Starts from her own position, so a release without any drag puts her back where she
        // stood.
        closestPosition = CurPosition;
        IsDrag = true;
        place.Depth = CarriedDepth;
        Play(pickupAniName);
        Swing(true);
        AudioService.CreateCommonVoicePlayInfo(VoiceEvent.FormationPickUp, CharacterObject.CharacterExcel.ModelPrefabName, static voice =>
        {
            if (voice != null)
                SoundManager.Instance.PlayVoice(voice.SoundClip);
        });
        // Keeps the grabbed point under the finger. With the finger at x 5 and the figure at x 3
        // the offset is 2, so a finger at x 7 moves her to x 5 and she doesn't jump.
        offset = UnderFinger() - Transform.Position;
    }

    private static Vector3 UnderFinger()
    {
        var finger = InputWrapper.GetInputPosition();
        return InterfaceRoot.ScreenToWorld(new Vector2(finger.X, finger.Y));
    }

    private void OnDrag()
    {
        if (!CanMove || !IsDrag)
            return;
        // Stays true for the life of this figure; LongPress reads it.
        isMoved = true;
        Transform.Position = UnderFinger() - offset;
        closestPosition = uiEchelonInfo.GetClosestTeamPosition(Transform.Position);
    }

    /// <summary>There is no place outside the team: she goes to the nearest one.</summary>
    private void Drop()
    {
        // Null means that nothing was picked up or that LongPress has already put her down, so a
        // late release changes nothing.
        if (closestPosition is not TeamPosition target)
            return;
        if (IsDrag)
        {
            IsDrag = false;
            place.Depth = 0;
            Play(idleAniName);
            Swing(false);
        }
        closestPosition = null;
        target.ChangeCharacter(this);
        // Undoes the HideEmpty of PickUp, and only after ChangeCharacter, so that the positions
        // refresh with their new occupants.
        foreach (var position in uiEchelonInfo.Positions)
            position.RefreshEmpty();
    }

    /// <summary>A finger that leaves with the screen is never lifted.</summary>
    protected override void OnDisable()
    {
        if (!IsDrag)
            return;
        IsDrag = false;
        closestPosition = null;
        place.Depth = 0;
        // Returns her to the origin of her parent without calling ChangeCharacter, so the team
        // stays as it was.
        Transform.LocalPosition = default;
    }

    public void OnClick()
    {
        if (uiEchelonInfo.isDragging)
            return;
        if (uiEchelonInfo is { Init: true, IsFixedEchelon: false })
        {
            uiEchelonInfo.OpenEchelonEdit(SquadType.Main, CharacterObject.ServerId);
            // A second click replaces the waiting routine, so two of them never play the idle
            // state side by side.
            StopRoutine(pickupRelease);
            pickupRelease = StartRoutine(CoPutDown());
        }
        else
        {
            uiEchelonInfo.TellFixed();
        }
    }

    /// <summary>The popup opens under the finger, and she may stay in the air.</summary>
    private IEnumerator CoPutDown()
    {
        yield return new WaitRealSeconds(0.1f);
        // Repeats every 0.1 seconds until the animator has left the pickup state, as one call to
        // Play may not show at once.
        while (animator != null && animator.Current.IsName(Layer + pickupAniName))
        {
            Play(idleAniName);
            yield return new WaitRealSeconds(0.1f);
        }
    }

    /// <summary>Once she was carried she opens nothing any more: the player arranges.</summary>
    public void LongPress()
    {
        if (uiEchelonInfo is not { Init: true, IsFixedEchelon: false, OpenCharacterDetailOrFormationPopup: false } || isMoved
            || CharacterObject.AssistDB != null
            || uiEchelonInfo.isOtherCharacterDragging(this))
            return;
        // The finger is still down here, so she is put down before the details open. As she hasn't
        // moved, closestPosition is still her own position.
        OnPress(false);
        uiEchelonInfo.OpenCharacterDetail(CharacterObject.ServerId);
    }

    protected override void OnDestroy() => ResourceService.Release(AddressKey);
}
