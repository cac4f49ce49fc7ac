/*
 * Walks a table of buttons: for each row it opens the screen the button sits on, taps the button
 * and checks that the expected screen comes up. GoHome prepares one player for the whole table, so
 * each row begins with Return before its own starting screen is opened. Faults are gathered in a
 * list instead of thrown, and the one assertion at the end reports them together.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Where the buttons lead that every player has before her.</summary>
[Collection(World.Collection)]
public sealed class WayTests : PlayerAtHome
{
    /// <summary>The way to the vehicles is shown with the first of them.</summary>
    private const long Rover = 30001;

    /// <summary>
    /// From and To come from nameof, so a renamed screen class breaks the build here, while Button
    /// is plain text that only the running test can check. Rows may share a target:
    /// weekDungeonButton and chaseDungeonButton both lead to UIWeekDungeonLobby.
    /// </summary>
    private static readonly (string From, string Button, string To)[] ways =
    [
        (nameof(UILobby), "AcademyButton", nameof(UIAcademyLobby)), (nameof(UILobby), "CharacterInventoryButton", nameof(UICharacterCollection)),
        (nameof(UILobby), "TSSInventoryButton", nameof(UITSSCollection)), (nameof(UILobby), "EquipmentInventoryButton", nameof(UIEquipmentInventory)),
        (nameof(UILobby), "NonEquipmentInventoryButton", nameof(UINonEquipmentInventory)), (nameof(UILobby), "ShopButton", nameof(UIShop)),
        (nameof(UILobby), "RecruitmentButton", nameof(UIGacha)), (nameof(UILobby), "FormationButton", nameof(UIFormation)),
        (nameof(UILobby), "CraftButton", nameof(UICraftDurationList)), (nameof(UILobby), "CafeButton", nameof(UICafe)),
        (nameof(UILobby), "ClanButton", nameof(UIClanSearchList)), (nameof(UILobby), "StageSelectButton", nameof(UIWork)),
        (nameof(UILobby), "NoticeButton", nameof(UINotice)), (nameof(UILobby), "messages.button", nameof(UIAcademyMessanger)),
        (nameof(UILobby), "topBar.mailButton", nameof(UIMailBox)), (nameof(UILobby), "topBar.menuButton", nameof(UIPopup_MenuCollection)),
        (nameof(UILobby), "topBar.lobbyCharacterSelectButton", nameof(UILobbyCharacterSelectPopup)),
        (nameof(UIPopup_MenuCollection), "itemInventoryButton", nameof(UINonEquipmentInventory)),
        (nameof(UIPopup_MenuCollection), "equipmentInventoryButton", nameof(UIEquipmentInventory)),
        (nameof(UIPopup_MenuCollection), "friendButton", nameof(UIFriendsLobby)),
        (nameof(UIPopup_MenuCollection), "gameSettingsButton", nameof(UIPopup_Option)),
        (nameof(UIPopup_MenuCollection), "accountSettingsButton", nameof(UIPopup_AccountSettings)),
        (nameof(UIWork), "missionButton", nameof(UIStageSelect)), (nameof(UIWork), "storyButton", nameof(UIScenarioMode_ModeSelect)),
        (nameof(UIWork), "arenaButton", nameof(UIArena)), (nameof(UIWork), "weekDungeonButton", nameof(UIWeekDungeonLobby)),
        (nameof(UIWork), "chaseDungeonButton", nameof(UIWeekDungeonLobby)), (nameof(UIWork), "schoolDungeonButton", nameof(UISchoolDungeonLobby)),
        (nameof(UIWork), "timeattackDungeonButton", nameof(UITimeAttackLobby)),
        (nameof(UIWork), "raidButton", nameof(UIRaidLobby)), (nameof(UIWork), "eliminateRaidButton", nameof(UIEliminateRaidLobby)),
    ];

    [Fact]
    public void Each_button_of_lobby_menu_and_work_leads_to_its_screen()
    {
        // The clock stands still at one noon, so that nothing depending on the date changes
        // between runs or during the walk.
        game.Clock = static () => new(2026, 3, 23, 12, 0, 0);
        GoHome(static call =>
        {
            // The level is kept in two books, the account and the purse, and both have to say 30
            // to agree.
            call.Ledger.Change(call.Ledger.Account).Level = 30;
            call.Change(Books.Purse).AccountLevel = 30;
            WinAll(call);
            call.Ledger.Give([new ParcelInfo(ParcelType.TSS, Rover, 1)]);
        });
        var faults = new List<string>();
        foreach (var (from, button, to) in ways)
        {
            Return();
            if (from != nameof(UILobby))
            {
                // The screen need not be there when OpenAsync returns; without the wait, Get(from)
                // below could find nothing.
                UIManager.Instance.OpenAsync(from);
                Await(() => IsThere(from));
            }
            // A hidden button is noted and passed over, so that it isn't tapped and counted a
            // second time for leading nowhere.
            if (!UIManager.Instance.Get(from)!.Shows(button))
            {
                faults.Add($"{from}.{button} is hidden");
                continue;
            }
            UIManager.Instance.Get(from)!.Tap(button);
            // Until gives false when the screen hasn't come within the limit; the fault then names
            // what is open instead, and the walk goes on with the next row.
            if (!world.Until(() => IsThere(to), 30))
                faults.Add($"{from}.{button} doesn't lead to {to}, but to {Open}");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>
    /// A system popup is told by its first message in quotes, since its name alone wouldn't say
    /// what went wrong.
    /// </summary>
    private static string Open => string.Join(", ", UIManager.Instance.OpenUIList.Select(static screen =>
        screen is UIPopup_System ? $"'{screen.Read("MessageLabels[0]")}'" : screen.Name));
}
