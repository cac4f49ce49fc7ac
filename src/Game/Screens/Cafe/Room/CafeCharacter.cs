/*
 * Drives one student by a state whose setter does the work: an assignment to CharacterState
 * remembers the old state, halts the agent and starts the walk or routine of the new one. When
 * that ends, Decide draws the next state, so standing and walking go on by themselves. Touches,
 * greetings, gifts and furniture break in by setting the state; above Reaction her movement is
 * left to the furniture. Initialize must come first, as it fetches the components that the rest
 * relies on, while the bubble is added by InitBubble and may be missing.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>A student that visits the cafe: stands about, walks, sits down, speaks, and rejoices when she is greeted.</summary>
public sealed partial class CafeCharacter : Behaviour
{
    private const string MoveSwitch = "CafeMove", IdleState = "Cafe_Idle", ReactionState = "Cafe_Reaction", EmptyState = "Empty";
    private const float Radius = 0.3f, BodyHeight = 1.25f;

    /// <summary>At her feet. Bubbles hang as far above it as the bar of her life does in a battle.</summary>
    [Bind(Optional = true)] public Transform? floater;

    private readonly PseudoRandom random = new();
    private readonly HashSet<string> availableFurnitureAttach = [];
    private Animator anim = null!;
    private NavAgent agent = null!;
    private NavObstacle obstacle = null!;
    private CapsuleCollider col = null!;
    private List<CapsuleCollider> boneColliders = [];
    private FxFollower? haloFollower;
    private CafeCharacterLoader loader = null!;
    /// <summary>
    /// The one routine that runs for her at a time; Do stops the old one before it starts the next.
    /// </summary>
    private Routine? currentAction;
    private CafeCharacterState state;
    private CafeCharacterBubble? bubble;
    private DateTime bubbleIdleStartTime;

    public Transform Floater => floater != null ? floater : Transform;

    public long UniqueId { get; private set; }

    /// <summary>
    /// The state before the latest assignment, even one of the same value. A finished way goes from
    /// Walk to None, so Decide still finds Walk here.
    /// </summary>
    public CafeCharacterState PrevState { get; private set; }

    /// <summary>A touch asks the server for what she gives when she is greeted.</summary>
    public bool CanReceiveReward { get; private set; }

    public float FloaterDistanceFromCamera { get; private set; }

    public Animator MyAnimator => anim;

    private static CafeInfoComponent Cafe => ZorvAccount.Instance.CafeInfo;

    private static UICafe? Screen => UIManager.Instance.GetOpened<UICafe>();

    /// <summary>The student sits or plays: the piece of furniture moves her.</summary>
    public bool IsFurnitureAttachedState => state > CafeCharacterState.Reaction;

    public IReadOnlyCollection<string> AvailableFurnitureAttach => availableFurnitureAttach;

    /// <summary>
    /// Compares exactly with names that were trimmed and put in lower case: where the data says
    /// "Sit ", "sit" is found and "Sit" is not.
    /// </summary>
    public bool CanAttachState(string asked) => availableFurnitureAttach.Contains(asked);

    public void Initialize(CafeCharacterLoader loader, long id)
    {
        this.loader = loader;
        // Must be set before CanInteract, which looks up the inventory and the visitor by it.
        UniqueId = id;
        CanReceiveReward = CanInteract();
        GetComponent<DynamicCharacter>()?.Enabled = false;
        haloFollower = GetComponentInChildren<FxFollower>(includeInactive: true);
        anim = GetComponent<Animator>()!;
        anim.ApplyRootMotion = true;
        // Collected before her own capsule is added below, or that one would be in the list and be
        // switched along with the bones.
        boneColliders = GetComponentsInChildren<CapsuleCollider>(includeInactive: true);
        agent = GetOrAddComponent<NavAgent>();
        agent.Radius = Radius;
        agent.Speed = WalkSpeed;
        agent.StoppingDistance = 0.05f;
        obstacle = GetOrAddComponent<NavObstacle>();
        obstacle.IsRound = true;
        obstacle.Size = new(Radius * 2);
        if (DataManager.Need<CafeData>().TryGetInteraction(id, out var row))
            availableFurnitureAttach.UnionWith(row.GetCafeCharacterStateArray().Select(static name => name.Trim().ToLowerInvariant())
                .Where(static name => name.Length > 0));
        foreach (var bone in boneColliders)
            bone.Enabled = false;
        col = AddComponent<CapsuleCollider>();
        col.Radius = Radius;
        col.Height = BodyHeight;
        col.Center = new(0, BodyHeight / 2, 0);
        SceneObject.SetLayerOfTree(Layer.Unit);
        this.Hear<CloseFavorDirectingMessage>(OnFavorShown);
        CharacterState = CafeCharacterState.Idle;
        LookAtCamera();
    }

    protected override void OnDestroy()
    {
        if (bubble != null && UIManager.IsAlive && UIManager.Instance.Get<UICafe>() is UICafe cafe && cafe != null)
            cafe.UnloadBubble(bubble);
        bubble = null;
    }

    // What she does.

    public CafeCharacterState CharacterState
    {
        get => state;
        set
        {
            PrevState = state;
            var isSorted = value == CafeCharacterState.Walk || state == CafeCharacterState.Walk;
            state = value;
            // Needs the new state, which decides about the obstacle. None matches no case below:
            // it only halts her, and a running routine goes on unless the caller stops it.
            Halt();
            switch (value)
            {
                case CafeCharacterState.Idle:
                    Do(CoIdle());
                    break;
                case CafeCharacterState.Walk:
                    Walk();
                    break;
                case CafeCharacterState.Reaction:
                    anim.Play(ReactionState, 0);
                    Do(CoReact());
                    break;
                case > CafeCharacterState.Reaction:
                    // No new routine replaces the old one here, and a CoReact left running would
                    // play the idle clip over the furniture's movement.
                    StopAction();
                    // Over a state that plays a clip, the furniture's own movement would lose.
                    anim.Play(EmptyState, 0);
                    break;
            }
            // A moving student comes before or behind others.
            if (isSorted)
                MessagingSystem.Instance.TriggerMessage(new RefreshCafeBubbleOrderMessage());
        }
    }

    /// <summary>Stands still, in the way of those that walk.</summary>
    private void Halt()
    {
        agent.IsStopped = false;
        agent.ResetPath();
        anim.SetBool(MoveSwitch, false);
        obstacle.Enabled = !IsFurnitureAttachedState && state != CafeCharacterState.Walk;
    }

    private void Do(IEnumerator action)
    {
        StopAction();
        currentAction = StartRoutine(action);
    }

    private void StopAction()
    {
        StopRoutine(currentAction);
        currentAction = null;
    }

    private IEnumerator CoIdle()
    {
        // A draw of 2 gives 3 seconds, one of 4 gives 6.
        yield return new WaitSeconds(random.Next(2, 5) * 1.5f);
        Decide();
    }

    private IEnumerator CoReact()
    {
        yield return WaitEndOfFrame.Instance;
        // The frame's end has passed, so the animator has had time to enter the reaction. She
        // waits a second longer than the clip, 3 for a clip of 2; if another state or no clip is
        // current, 5 seconds must do.
        yield return new WaitSeconds(anim.Current is var play && play.IsName(ReactionState) && play.Clip != null ? play.Length + 1 : 5);
        anim.Play(IdleState);
        Decide();
    }

    /// <summary>Stands on, or walks: rather when she has stood, and when no other student walks. Never more than two do.</summary>
    private void Decide()
    {
        StopAction();
        if (IsFurnitureAttachedState)
            return;
        var walking = loader.GetCharacterStateCount(CafeCharacterState.Walk);
        // The draw must exceed this: 5 as a rule, 7 straight after a walk, and 2 more while
        // somebody walks. After a walk, with another walker about, it would have to be above 9.
        var least = (PrevState == CafeCharacterState.Walk ? 7 : 5) + (walking > 0 ? 2 : 0);
        CharacterState = random.Next(0, 10) > least && walking <= 1 ? CafeCharacterState.Walk : CafeCharacterState.Idle;
    }

    public void LookAtCamera()
    {
        // Her own height replaces the camera's, so she turns about the vertical and doesn't tilt.
        // A seated student keeps the direction of her furniture.
        if (!IsFurnitureAttachedState && UIManager.Instance.CurrentCamera is Camera camera && camera != null)
            Transform.LookAt(camera.Transform.Position with { Y = Transform.Position.Y });
    }

    // Touches and rewards.

    /// <summary>Only the player's own students are glad to be greeted, each once in a while.</summary>
    public bool CanInteract() => ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(UniqueId) is { Count: > 0 }
        && Cafe.FindVisitor(UniqueId) is CafeDB.CafeCharacterDB visitor
        && CafeService.CanInteract(ServerClock.Now, visitor.LastInteractTime);

    /// <summary>The student waits for her first greeting of the day.</summary>
    public bool IsFirstFavor => CanInteract() && !TimeService.IsSameDay(ServerClock.Now, Cafe.FindVisitor(UniqueId)!.LastInteractTime);

    private BubbleType GetRandomType() =>
        CanInteract() && random.Next(0, 2) > 0 ? BubbleType.EmoticonFavorite : BubbleType.EmoticonNormal;

    public void OnClickCharacter()
    {
        if (state == CafeCharacterState.Reaction)
            return;
        if (!IsFurnitureAttachedState)
        {
            CharacterState = CafeCharacterState.Idle;
            LookAtCamera();
        }
        // Only a request that was accepted clears the flag; without an open screen it stays set.
        // If she can't be greeted any longer, it is cleared without asking.
        if (CanReceiveReward)
        {
            // While another greeting is under way she waits for the next touch.
            CanReceiveReward = CanInteract() && Screen?.TryRequestInteraction(UniqueId) != true;
            return;
        }
        // Touches that follow too soon on the last bubble change nothing. InitBubble, ShowReaction
        // and an emoticon from a touch start the time anew; one shown in a pause of her walk
        // doesn't.
        if (bubble == null || (ServerClock.Now - bubbleIdleStartTime).TotalMilliseconds
            <= ConstData.CommonData.CafeBubbleIdleDurationMilliSec)
            return;
        if (bubble.BubbleType == BubbleType.Monologue)
            Screen?.OnMonologueFinish(0);
        ShowEmoticon();
        bubbleIdleStartTime = ServerClock.Now;
    }

    /// <summary>
    /// Callers make sure that there is a bubble. The kind drawn also decides whether the next touch
    /// asks for a greeting.
    /// </summary>
    private void ShowEmoticon()
    {
        var type = GetRandomType();
        CanReceiveReward = type == BubbleType.EmoticonFavorite;
        bubble!.Show(type, false);
    }

    private void OnFavorShown(CloseFavorDirectingMessage message)
    {
        // The message's ids belong to inventory entries, so each is turned into a character's id
        // first; one that isn't found matches nobody.
        if (message.ServerIds.Exists(id => ZorvAccount.Instance.CharacterInventory.Find(id)?.UniqueId == UniqueId))
            ShowReaction();
    }

    public void ShowReaction()
    {
        if (!IsFurnitureAttachedState)
        {
            LookAtCamera();
            CharacterState = CafeCharacterState.Reaction;
        }
        bubbleIdleStartTime = ServerClock.Now;
        if (bubble != null)
            bubble.Show(BubbleType.EmoticonReward, IsFirstFavor);
    }

    // Bubbles.

    public void InitBubble()
    {
        // Does nothing if she has a bubble or the screen isn't open, so it can be called again
        // once the screen is there.
        if (bubble != null || Screen is not UICafe cafe)
            return;
        bubble = cafe.LoadBubble(this, UniqueId, IsFirstFavor ? BubbleType.EmoticonFavorite : BubbleType.Idle, IsFirstFavor);
        bubbleIdleStartTime = ServerClock.Now;
    }

    public void RefreshDistanceFromCamera() => FloaterDistanceFromCamera = CafeCameraTranslate.DistanceOf(Floater.Position);

    public void SetBubbleOrder(int order)
    {
        if (bubble != null)
            bubble.SetOrderByFloaterDistance(order);
    }

    // While furniture is moved.

    public void HideOnEditStart()
    {
        if (bubble != null)
            bubble.OnEditStart();
        SceneObject.SetActive(false);
    }

    public void ShowOnEditEnd()
    {
        SceneObject.SetActive(true);
        if (!IsFurnitureAttachedState)
            anim.Play(IdleState, 0);
        // Assigned even if the value is the same: a standing student gets a fresh wait, and a
        // seated one the empty clip, which leaves her to the furniture again.
        CharacterState = IsFurnitureAttachedState ? state : CafeCharacterState.Idle;
        if (IsFirstFavor && bubble != null)
            bubble.Show(BubbleType.EmoticonFavorite, true);
        SnapHalo();
    }

    /// <summary>
    /// After she was moved at a stroke, the halo is put in its place at once instead of following
    /// her there.
    /// </summary>
    private void SnapHalo()
    {
        if (haloFollower != null)
            haloFollower.SetToTargetImmediately();
    }

    // Gifts.

    /// <summary>The student turns round and shows how much she would like the gift.</summary>
    public void OnStartGiveGiftProcess(ItemObject gift)
    {
        if (bubble != null)
        {
            bubble.TagCount = GiftLook.LikedTags(gift, UniqueId);
            bubble.Show(BubbleType.EmoticonGiveGift, false);
        }
        if (IsFurnitureAttachedState)
            return;
        CharacterState = CafeCharacterState.None;
        // None stops no routine; a CoIdle still waiting would make her decide in the middle of the
        // gift.
        StopAction();
        anim.Play(IdleState);
        LookAtCamera();
    }

    public void OnEndGiveGiftProcess()
    {
        if (bubble != null)
            bubble.Show(IsFirstFavor ? BubbleType.EmoticonFavorite : BubbleType.Idle, IsFirstFavor);
        // CoReact decides for itself when the reaction is over; a decision here would cut it off.
        if (state != CafeCharacterState.Reaction)
            Decide();
    }

    // Seats.

    public void OnAttachFurniture(FurnitureVisual piece)
    {
        // Comes while the agent is still enabled, since the setter resets its path; it also
        // switches the obstacle off.
        CharacterState = CafeCharacterState.Interaction;
        Transform.SetParent(piece.Transform, keepWorld: false);
        Transform.LocalPosition = default;
        Transform.LocalRotation = Quaternion.Identity;
        agent.Enabled = false;
        col.Enabled = false;
        foreach (var bone in boneColliders)
            bone.Enabled = true;
        SnapHalo();
    }

    /// <summary>The student gets up beside the piece of furniture, not inside it.</summary>
    public void OnUnattachFromFurniture()
    {
        if (!IsFurnitureAttachedState)
            return;
        // Read before the parent changes: without keepWorld she would lose her place in the world.
        var seat = Transform.Position;
        Transform.SetParent(loader.Terrain.CharacterRoot, keepWorld: false);
        Transform.LocalRotation = Quaternion.Identity;
        agent.Enabled = true;
        col.Enabled = true;
        foreach (var bone in boneColliders)
            bone.Enabled = false;
        // The state is still a seated one, so PlaceAt leaves the obstacle off; the change to Idle
        // below switches it on.
        PlaceAt(seat);
        anim.Play(IdleState, 0);
        CharacterState = CafeCharacterState.Idle;
        LookAtCamera();
    }
}
