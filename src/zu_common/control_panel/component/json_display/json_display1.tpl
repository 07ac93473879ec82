<div w-class="rows">
    {{for i, row of it2.rows}}<span w-did="{{i}}" w-class="row">{{row}}</span>{{end}}
</div>
