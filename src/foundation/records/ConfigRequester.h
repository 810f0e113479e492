/*
 * Defines a request for records: a matcher decides whether two records agree, a requester keeps
 * the wanted list with a flag for each entry, and a component presents that state. Callers may ask
 * with ConfigMatch, which changes nothing, before they commit with Add; RequestComplete then tells
 * whether open entries remain. The component works through the interface and needs SetRequester
 * before its queries.
 */
#pragma once
#include "foundation/actions/ActionBase.h"
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov {
struct IMatcherConfig { virtual ~IMatcherConfig() = default; virtual bool Match(const IConfig* a, const IConfig* b) const = 0; };

// Two records match when the members that a rule names for their classes are equal
class ConfigMatcher : public IMatcherConfig {
public:
    using Names = std::vector<std::string>;
    template<class A, class B> void AddMatchingRule(Names names) { AddMatchingRule(*Type::Of(typeid(A)), *Type::Of(typeid(B)), std::move(names)); }
    void AddMatchingRule(const Type& a, const Type& b, Names names);   // the first rule of a pair stays
    const Names* GetRule(const Type& a, const Type& b) const;          // in either order
    bool Match(const IConfig* a, const IConfig* b) const override;
private:
    // Types are compared by address, so the pointers must stay valid as long as the matcher is
    // used.
    struct Rule { const Type *a, *b; Names names; };
    std::vector<Rule> rules;
};

struct IConfigRequester {
    using Configs = std::vector<std::shared_ptr<IConfig>>;
    virtual ~IConfigRequester() = default;
    virtual bool ConfigMatch(const IConfig& offered) const = 0;
    virtual bool Add(const IConfig& offered) = 0;
    virtual bool RequestComplete() const = 0;
    virtual Configs GetRequest() const = 0;
    virtual std::vector<bool> GetResult() const = 0;
};
// Wanted records; each that is offered fulfils at most one of them
class ConfigRequester : public IConfigRequester {
public:
    ConfigRequester(std::shared_ptr<IMatcherConfig> matcher, Configs wanted);
    bool ConfigMatch(const IConfig& offered) const override;
    bool ConfigMatch(const Configs& offered) const;
    // Takes the first open entry that matches, in the order of wanted; false when there is none.
    bool Add(const IConfig& offered) override;
    bool Add(const Configs& offered);
    bool RequestComplete() const override;
    // Copies the list, not the records, which stay shared with the request.
    Configs GetRequest() const override { return wanted; }
    // One flag per entry of GetRequest, at the same index.
    std::vector<bool> GetResult() const override { return fulfilled; }
private:
    int FirstOpen(const IConfig& offered) const;
    std::shared_ptr<IMatcherConfig> matcher;
    // Has to be declared before fulfilled, whose length the constructor takes from this member.
    Configs wanted;
    std::vector<bool> fulfilled;
};

// Shows a request
class ConfigRequestDisplayer : public Component {
    DESCRIBED(ConfigRequestDisplayer)
public:
    virtual void Init() {}
    virtual void UpdateDisplay() {}
    virtual void Display(int) {}
    void SetRequester(std::shared_ptr<IConfigRequester> requester) { request = std::move(requester); }
    bool Match(const IConfig& record) const { return request->ConfigMatch(record); }
    bool Add(const IConfig& record);
    bool IsComplete() const { return request->RequestComplete(); }
    IConfigRequester::Configs GetLConf() const { return request->GetRequest(); }
    void Created() override;                               // its maker fills it in the same call
    void Frame() override { actionMgr.Update(); }
protected:
    // Started before Init runs, so an override can rely on that; Frame moves it on.
    ActionMgr actionMgr;
    std::shared_ptr<IConfigRequester> request;
};
}
