#include "pages/network/CNetErrorComponent.h"

#include "data/session/QuitApplication.h"
#include "pages/network/NetRepair.h"
#include "widgets/dialogs/QNBubble.h"

static constexpr int tipMs = 5000;

CNetErrorComponent::InfoComponent::InfoComponent (std::function<void (int)> c)
    : MsgComponent (warning, L"关闭修复，将会导致软件行情数据不可用！", L"继续修复", L"暂不修复"), choose (std::move (c))
{
    setSize (360, 206);
}

void CNetErrorComponent::InfoComponent::buttonClicked (juce::Button* button)
{
    const auto answer = choose;                                 // the prompt may go meanwhile
    answer (button == okButton.get() ? 1 : 2);
}

CNetErrorComponent::CNetErrorComponent() : endProgram ([] { quitApplication (false); })
{
    addChildComponent (loading);
    loading.text = juce::String (L"正在修复网络配置...");
    setSize (420, 260);
}

void CNetErrorComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void CNetErrorComponent::resized()
{
    loading.setBounds (getLocalBounds());
}

void CNetErrorComponent::startRepair()
{
    if (std::exchange (repairing, true))
        return;
    loading.startLoading();
    juce::Timer::callAfterDelay (50, [panel = SafePointer<CNetErrorComponent> (this)]          // the picture shows first
    {
        if (panel != nullptr)
            panel->onRepairFinished (saveAndSetPublicDns());
    });
}

void CNetErrorComponent::onRepairFinished (bool success)
{
    repairing = false;
    loading.stopLoading();

    if (isShowing())
    {
        const auto text = success ? L"配置修复完成，软件即将退出，请稍后启动。" : L"修复失败，请联系客服咨询";
        QNBubble::showTipOver (this, text, QNBubble::bad, tipMs, success ? endProgram : std::function<void()>());
    }
    if (auto* window = getTopLevelComponent())
        window->setVisible (false);
}

void CNetErrorComponent::hidePrompt()
{
    if (prompt != nullptr)
        prompt->setVisible (false);
}

void CNetErrorComponent::showCancelPrompt (std::function<void()> declined)
{
    prompt.reset();
    promptContent = std::make_unique<InfoComponent> ([this, declined = std::move (declined)] (int choice)
    {
        const SafePointer<CNetErrorComponent> panel (this);
        if (choice == 2)
        {
            restoreSavedDns();
            if (declined)
                declined();
        }
        if (panel != nullptr)
            panel->hidePrompt();
    });
    prompt = std::make_unique<CQNCommonDialog> (L"提示", promptContent.get());
    prompt->setAlwaysOnTop (true);
    prompt->showNonModal();
}
