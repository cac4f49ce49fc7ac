/*
 * Manages the bubbles of students and furniture, their order in depth, and the timer for
 * monologues. Student bubbles come from a pool and stay in displayedBubbles from LoadBubble to
 * UnloadBubble; that list is also where the next speaker is picked. Furniture bubbles are
 * instantiated one by one and follow their piece. MakeBubbles has to fill the pool before a
 * student's bubble is loaded.
 */
using System.Collections;

namespace Zorv.Screens;

// What floats over the room: what students say and feel, and what furniture offers.
public sealed partial class UICafe
{
    private const int DefaultCafeCharacterCount = 6;

    /// <summary>Steps of the table in which a bubble stands beside its piece.</summary>
    private const float OffsetStep = 0.002f;

    [Bind] public SceneObject body = null!;
    [Bind] public SceneObject bubbles = null!;
    [Bind] public CafeCharacterBubble characterBubble = null!;
    [Bind] public FunctionalFurnitureBubble FurnitureBubble = null!;

    private readonly ComponentPool<CafeCharacterBubble> bubblePool = new();
    private readonly List<CafeCharacterBubble> displayedBubbles = [];
    private readonly List<CafeInfoComponent.CafeCameraSortingData> sorted = [];
    private readonly PseudoRandom random = new();
    private Routine? monologueTimer;
    private bool areBubblesUnsorted;

    private void MakeBubbles()
    {
        // Both serve as templates to copy, so they are hidden themselves.
        characterBubble.SceneObject.SetActive(false);
        FurnitureBubble.SceneObject.SetActive(false);
        bubblePool.Initialize(characterBubble, DefaultCafeCharacterCount, bubbles);
    }

    public CafeCharacterBubble? LoadBubble(CafeCharacter student, long characterId, BubbleType type, bool isFirstFavor)
    {
        // Null when the pool hands out nothing; the student then goes without a bubble.
        if (bubblePool.GetObject() is not CafeCharacterBubble bubble)
            return null;
        displayedBubbles.Add(bubble);
        bubble.Initialize(this, student, characterId, type, isFirstFavor);
        return bubble;
    }

    public void UnloadBubble(CafeCharacterBubble bubble)
    {
        bubble.OnUnload();
        displayedBubbles.Remove(bubble);
        bubblePool.AddObject(bubble);
    }

    /// <summary>Students come while the screen is still hidden, and a hidden bubble only notes what it is to show.</summary>
    private void ShowBubbles()
    {
        foreach (var bubble in displayedBubbles)
            bubble.Show(bubble.BubbleType, bubble.IsFirstFavor);
    }

    public FunctionalFurnitureBubble? CreateFunctionalFurnitureBubble(FunctionalFurniture furniture)
    {
        if (furniture.GetComponent<FurnitureVisual>() is not FurnitureVisual visual)
            return null;
        var row = visual.FurnitureObject.FurnitureExcel;
        var bubble = SceneObject.Instantiate(FurnitureBubble, bubbles.Transform);
        bubble.SetFurniture(row);
        var floating = bubble.GetOrAddComponent<FloatingUIPositionComponent>();
        floating.Target = visual.Transform;
        // A table value of 100 shifts the bubble by 0.2.
        floating.WorldPositionOffset = new(row.FurnitureBubbleOffsetX * OffsetStep, row.FurnitureBubbleOffsetY * OffsetStep, 0);
        floating.SmoothTime = 0;
        floating.ResetPosition();
        return bubble;
    }

    /// <summary>
    /// Shown only while the room is just looked at, the gift list is closed and the player's option
    /// is on.
    /// </summary>
    public void SetFurnitureBubbles() => furnitureLoader?.SetActiveFurnitureBubbles(
        CurrentState == CafeInputHandler.CafeInputState.Default && !IsGiftListOpen
        && ClientSaveDataRepository.Instance.Get<CafeOption>().FurnitureBubble == ToggleValue.On);

    public void CloseFurnitureBubbles() => furnitureLoader?.SetActiveFurnitureBubbles(false);

    public void AttachCharacters()
    {
        interactionPopulator.AttachCharacters();
        SetFurnitureBubbles();
    }

    public void UnattachCharacters() => interactionPopulator.UnattachCharacters();

    // The nearest lies in front.

    protected override void Update()
    {
        // The mark stays set until both loaders exist, so a request to sort that comes early is
        // not lost.
        if (!areBubblesUnsorted || furnitureLoader == null || characterLoader == null)
            return;
        areBubblesUnsorted = false;
        sorted.Clear();
        characterLoader.GetCameraDistanceSortingData(sorted);
        furnitureLoader.GetCameraDistanceSortingData(sorted);
        // Farthest first, so the nearest gets the highest order: distances 4, 9 and 6 become 9, 6,
        // 4 with orders 0, 1, 2.
        sorted.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        for (var i = 0; i < sorted.Count; i++)
            if (sorted[i].IsCharacter)
                characterLoader.SetBubbleOrder(sorted[i].Id, i);
            else
                furnitureLoader.SetBubbleOrder(sorted[i].Id, i);
    }

    // From time to time somebody speaks.

    private static float MonologueInterval => ConstData.CommonData.CafeMonologueIntervalMillisec / 1000f;

    /// <summary>Seconds that a voice still needs may come on top.</summary>
    public void OnMonologueFinish(float delay)
    {
        // The old timer goes first, so that two never run side by side. Outside the default state
        // no new one is started.
        StopMonologueTimer();
        if (CurrentState == CafeInputHandler.CafeInputState.Default)
            monologueTimer = StartRoutine(CoSpeak(delay));
    }

    public void StopMonologueTimer() => StopRoutine(monologueTimer);

    /// <summary>
    /// Speaks once and ends; OnMonologueFinish has to be called for the next turn. While nobody is
    /// free, it asks again after each interval.
    /// </summary>
    private IEnumerator CoSpeak(float delay)
    {
        yield return new WaitRealSeconds(MonologueInterval + delay);
        while (PickSpeaker() == null)
            yield return new WaitRealSeconds(MonologueInterval);
        // Picks anew, perhaps somebody else than in the loop's test. No yield lies between the
        // two, so the bubbles found free there still are and the result isn't null.
        PickSpeaker()!.Show(BubbleType.Monologue, false);
    }

    private CafeCharacterBubble? PickSpeaker() => displayedBubbles.FindAll(static bubble => bubble.CanStartMonologue) is { Count: > 0 } free
        ? free[random.Next(0, free.Count)] : null;

    /// <summary>
    /// Turns only monologues back to idle; bubbles of other types stay as they are.
    /// </summary>
    public void HideMonologueBubbles()
    {
        foreach (var bubble in displayedBubbles)
            if (bubble.BubbleType == BubbleType.Monologue)
                bubble.Show(BubbleType.Idle, false);
    }
}
