/*
 * Walks through the ways in which students can grow, pressing the game's own buttons, and checks
 * that the account is the same after a new login. Play goes from the lobby to the collection, and
 * each step opens a student's page there, acts and goes back; skill, hat and weapon share one
 * visit to the same page. Pay presses the buttons that cost gold and compares purse and top bar.
 * The changes stay in the account, so some steps depend on what earlier visits left behind.
 */
using System.Globalization;
using Zorv.Accounts;
using Zorv.Assets;
using Zorv.Core;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Tables;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>The same evening, with her students: everything in which they can grow, once. Later visits find them so.</summary>
internal sealed class GrowthRoad(Window window, string folder) : SilentWalk(window, folder, "Growth")
{
    private const long Ren = 10001, Wen = 10007;

    /// <summary>
    /// Fetched anew at each use; it is there only while a student's page is open.
    /// </summary>
    private static UICharacterDetail Page => Screens.Get<UICharacterDetail>()!;

    protected override void Play()
    {
        Until("the lobby", Stands<UILobby>);
        Press(Screens.Get<UILobby>()!.CharacterInventoryButton);
        See<UICharacterCollection>("students");
        // The newcomer comes first, so Level already finds her among the students when it looks
        // for the lowest.
        Call();
        Level();
        Star();
        Open(Ren);
        Skill();
        Wear();
        // Only a student of the highest grade gets her weapon. Weapon closes the page itself, so
        // both branches end at the collection.
        if (ZorvAccount.Instance.CharacterInventory.All.Any(static student => student is { UniqueId: Ren, IsMaxGrade: true }))
            Weapon();
        else
            Leave();
        // Has to be taken before the logout, as the state that the next login is measured against.
        var kept = Account();
        AssetHost.Logout();
        Until("the title", static () => Road.IsTitleWaiting);
        ((ITouchHandler)Screens.Get<UITitle>()!.screenEventTrigger).OnClick();
        Until("the lobby again", static () => Screens.IsOpened<UILobby>() && !Screens.IsOpened<UIPatchDownload>());
        if (Account() != kept)
            throw new TimeoutException($"The next login finds something else.\n{kept}\n{Account()}");
    }

    /// <summary>Students that have fought have risen with the account; the others learn from reports.</summary>
    private void Level()
    {
        // Of several students with the same lowest level the first is taken.
        Open(ZorvAccount.Instance.CharacterInventory.All.MinBy(static student => student.Level)!.UniqueId);
        Page.hasCharacterTab.SetTab(UICharacterDetail.LEVEL_UP);
        var panel = Page.LevelUInfo;
        Press(panel.AutoSelectButton);
        Run(0.3f);
        Keep("level");
        // The cost is read before Pay presses the button, so it is the price of this step and not
        // of the next.
        Pay(panel.Cost, panel.UpGradeButton);
        Keep("levelled");
        Leave();
    }

    /// <summary>Of the first evening's students one has been met often enough.</summary>
    private void Star()
    {
        var means = new GrowthMeans();
        // Fails at once if no student can rise.
        Open(ZorvAccount.Instance.CharacterInventory.All.First(student => RedDotService.CanCharacterTranscendence(student, means)).UniqueId);
        Page.hasCharacterTab.SetTab(UICharacterDetail.TRANSCENDENCE);
        Run(0.3f);
        Keep("star");
        // Without a price, Pay checks that gold has been taken and that the top bar agrees, but
        // not how much it was.
        Pay(null, Page.TranscendenceInfo.UpGradeButton);
        Keep("starred");
        Run(2);
        Keep("thanks");
        Press(Page.TranscendenceInfo.CloseEffectDirectingButton);
        Page.hasCharacterTab.SetTab(UICharacterDetail.BASIC_INFO);
        Run(0.3f);
        Keep("basics");
        Leave();
    }

    private void Skill()
    {
        Press(Page.characterBasicInfo.skillGrowthButton);
        var popup = See<UIPopup_Skill_LevelUp>("skills");
        popup.SkillTab.SetTab(1);
        Run(0.3f);
        Keep("skill");
        // Behind its colour.
        var price = popup.levelUpCostLabel.Text.Split(']')[^1];
        // Of a text such as "[ff0000]1,200" the part after the last bracket is left, which reads
        // as 1200; a text without brackets is taken whole. Anything but digits and separators
        // makes the parsing fail.
        Pay(long.Parse(price, NumberStyles.AllowThousands, CultureInfo.InvariantCulture), popup.levelUpButton);
        Keep("learnt");
        // Closes only the popup. Her page stays open for Wear.
        Leave();
    }

    private void Wear()
    {
        Page.equipmentSlots!.equipCardSlots[0].OnClick();
        Press(See<UIEquipmentChangePopup>("hat").EquipButton);
        // The popup goes away by itself after the choice, so there is no Leave here.
        Until("the hat", static () => Stands<UICharacterDetail>() && !Screens.IsOpened<UIEquipmentChangePopup>());
        Keep("worn");
    }

    private void Weapon()
    {
        Press(Page.characterBasicInfo.weaponInfo!.SceneObject.GetComponentInChildren<ZorvButton>());
        Press(See<UIPopup_WeaponInfo>("weapon").mountBtn);
        // The effect lies over the popup and has to be there before its close button can be
        // pressed.
        Until("her weapon", static () => Stands<UIPopup_WeaponInfo>()
            && Screens.Get<UIPopup_WeaponInfo>()!.effectDisplay.SceneObject.ActiveInHierarchy);
        Run(1);
        Keep("unlocked");
        Press(Screens.Get<UIPopup_WeaponInfo>()!.closeEffectBtn);
        Until("her page", static () => Stands<UICharacterDetail>() && !Screens.IsOpened<UIPopup_WeaponInfo>());
        Press(Page.characterBasicInfo.weaponGrowthButton);
        var panel = See<UIPopup_WeaponGrowth>("parts").levelUpGrowth;
        Press(panel.autoSelectItemBtn);
        Run(0.3f);
        Keep("chosen");
        Pay(null, panel.levelUpBtn);
        Keep("fed");
        // Once for the popup of the parts, once for her page.
        Leave();
        Leave();
    }

    /// <summary>Another one comes by her pieces, unless a draw has brought her already.</summary>
    private void Call()
    {
        // Makes the step repeatable: an account that has her already goes on without it.
        if (ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(Wen))
            return;
        Open(Wen);
        Keep("stranger");
        Press(Page.nonecharacterBasicInfo.secretstoneExchangeButton);
        Press(See<UIPopup_System>("called").OkButton);
        Until("her arrival", static () => Stands<UIRewardConfirm>()
            && Screens.Get<UIRewardConfirm>()!.touchButton.SceneObject.ActiveInHierarchy);
        Run(3);
        Keep("arrived");
        Screens.Get<UIRewardConfirm>()!.OnNext();
        Until("her page", static () => Stands<UICharacterDetail>() && !Screens.IsOpened<UIRewardConfirm>());
        Keep("friend");
        Leave();
    }

    private static void Open(long student)
    {
        // Needs the collection to be open. It also opens students who aren't owned yet, as Call
        // does.
        Screens.Get<UICharacterCollection>()!.populator.OpenDetail(student);
        Until("her page", Stands<UICharacterDetail>);
        Run(0.5f);
    }

    private static void Leave()
    {
        // The topmost screen is remembered first, because the list changes when it closes. Waiting
        // until input is allowed again keeps the next press from being lost.
        var last = Screens.OpenUIList[^1];
        last.OnAndroidBackButton();
        Until("the screen below", () => !Screens.IsOpened(last.Name) && UIManager.CanInputLayer.CanInput);
        Run(0.5f);
    }

    /// <summary>Purse and top bar fall at once by what was shown.</summary>
    private void Pay(long? price, ZorvButton? button)
    {
        // The answer is recognised by the purse differing from this amount, so it must be read
        // before the press, and Pay suits only what really costs gold.
        var before = Gold;
        Press(button);
        Until("the answer", () => Gold != before && UIManager.CanInputLayer.CanInput);
        Run(0.3f);
        // With 5000 before and a price of 1200, exactly 3800 must be left.
        if (price != null && Gold != before - price)
            throw new TimeoutException($"{price} gold were asked for, and {before - Gold} taken.");
        // Only the digits of the label count, so "3,800" is compared as 3800. The bar therefore
        // has to show the full amount.
        if (Page.GetComponentInChildren<UITop>()!.displayList[0].GetComponentInChildren<Label>()!.Text is var shown
            && long.Parse(string.Concat(shown.Where(char.IsDigit)), null) != Gold)
            throw new TimeoutException($"The top bar shows {shown} gold, not {Gold}.");
    }

    private static long Gold => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>
    /// One line for each thing owned, so that a failed comparison can be read. Students, equipment
    /// and items are sorted, because the order in which a login delivers them doesn't matter; of
    /// items only kind and number count.
    /// </summary>
    private static string Account()
    {
        var account = ZorvAccount.Instance;
        string[] lines =
        [
            $"gold {Gold}",
            .. account.CharacterInventory.All.OrderBy(static one => one.UniqueId)
            .Select(static one => JsonService.SerializePlainObject(one.DB)),
            .. account.WeaponListInfo.All.Select(static weapon => JsonService.SerializePlainObject(weapon.DB)),
            .. account.EquipmentInventory.All.OrderBy(static piece => piece.ServerId)
            .Select(static piece => JsonService.SerializePlainObject(piece.DB)),
            .. account.ItemInventory.All.OrderBy(static item => item.ServerId).Select(static item => $"{item.UniqueId} x{item.StackCount}"),
        ];
        return string.Join('\n', lines);
    }
}
